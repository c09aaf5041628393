/** The context of a canvas on the screen, or of a sheet that is shown later. */
export type Pen = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

export function disc(pen: Pen, x: number, y: number, radius: number, color: string): void {
  pen.beginPath()
  pen.arc(x, y, radius, 0, 2 * Math.PI)
  pen.fillStyle = color
  pen.fill()
}

interface Frame {
  left: number
  top: number
  right: number
  bottom: number
}

/** Draws a left and a bottom axis. */
export function axes(pen: Pen, { left, top, right, bottom }: Frame, color: string, width: number): void {
  pen.beginPath()
  pen.moveTo(left, top)
  pen.lineTo(left, bottom)
  pen.lineTo(right, bottom)
  pen.strokeStyle = color
  pen.lineWidth = width
  pen.stroke()
}
