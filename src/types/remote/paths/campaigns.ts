import type { ActionAnswer } from '../../api'
import type {
  Campaign,
  CampaignForm,
  CampaignLog,
  CampaignPreview,
  CampaignTemplate,
  EligibleUser,
} from '../../campaign'
import type { Data, LastPaged } from '../answers'

interface PageArgs {
  page: number
  per_page: number
}

type PreviewArgs = Pick<CampaignForm, 'content_type' | 'blade_view' | 'subject' | 'content'>

export interface CampaignPaths {
  'GET /admin/campaigns': (query: PageArgs) => Data<LastPaged<Campaign>>
  'POST /admin/campaigns': (form: CampaignForm) => ActionAnswer
  'GET /admin/campaigns/:id': () => Data<Campaign>
  'PUT /admin/campaigns/:id': (form: CampaignForm) => ActionAnswer
  'DELETE /admin/campaigns/:id': () => ActionAnswer
  'GET /admin/campaigns/:id/logs': (query: PageArgs) => Data<LastPaged<CampaignLog>>
  'POST /admin/campaigns/:id/pause': () => ActionAnswer
  'POST /admin/campaigns/:id/resume': () => ActionAnswer
  'GET /admin/campaigns/available-templates': () => Data<CampaignTemplate[]>
  'GET /admin/campaigns/eligible-users': (query: { search?: string }) => Data<EligibleUser[]>
  'POST /admin/campaigns/preview': (form: PreviewArgs) => Data<CampaignPreview>
}
