import type { ProjectionParams, ProjectionResult } from '../projection'
import type { Data } from './answers'

export interface CommandMethods {
  revenueProjection: (body: { data: ProjectionParams }) => Data<ProjectionResult>
}
