import type { ActionAnswer } from '../../api'
import type {
  Campaign,
  CampaignForm,
  CampaignLog,
  CampaignPreview,
  CampaignTemplate,
  EligibleUser,
} from '../../campaign'
import type { Data, LastPaged, PageQuery } from '../answers'

type PreviewArgs = Pick<CampaignForm, 'content_type' | 'blade_view' | 'subject' | 'content'>

export interface CampaignPaths {
  'GET /admin/campaigns': (query: PageQuery) => Data<LastPaged<Campaign>>
  'POST /admin/campaigns': (form: CampaignForm) => ActionAnswer
  'GET /admin/campaigns/:id': () => Data<Campaign>
  'PUT /admin/campaigns/:id': (form: CampaignForm) => ActionAnswer
  'DELETE /admin/campaigns/:id': () => ActionAnswer
  'GET /admin/campaigns/:id/logs': (query: PageQuery) => Data<LastPaged<CampaignLog>>
  'POST /admin/campaigns/:id/pause': () => ActionAnswer
  'POST /admin/campaigns/:id/resume': () => ActionAnswer
  'GET /admin/campaigns/available-templates': () => Data<CampaignTemplate[]>
  'GET /admin/campaigns/eligible-users': (query: { search?: string }) => Data<EligibleUser[]>
  'POST /admin/campaigns/preview': (form: PreviewArgs) => Data<CampaignPreview>
}
