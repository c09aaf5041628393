/** The colours of tones in users' reports. Staff's reports have those of all charts. */
export const REPORT_TONES = { profit: '#16a34a', loss: '#dc2626', warn: '#ca8a04' }
