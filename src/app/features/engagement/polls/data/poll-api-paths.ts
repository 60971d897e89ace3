import { apiPath } from '@core/api/http/api-path';
import { modulePath } from '@core/api/http/module-path';

export const POLL_API_PATHS = {
  pollGroup: (pollGroupId: number) => apiPath`/pollgroups/${pollGroupId}/`,
  pollGroups: apiPath`/pollgroups/`,
  pollGroupsForModule: (moduleId: number) => apiPath`/modules/${moduleId}/survey/pollgroups/`,
  pollResponse: (pollId: number) => apiPath`/polls/${pollId}/response/`,
  pollResponses: apiPath`/pollresponses/`,
  pollSubmit: apiPath`/pollresponses/submit/`,
  proxyPollSubmit: apiPath`/pollresponses/submit-proxy/`,
  proxyVoteResponses: (pollId: number) => apiPath`/polls/${pollId}/proxy-responses/`,
  surveyModule: (moduleId: number) => modulePath('survey', moduleId),
  totalVoteCount: (pollId: number) => apiPath`/polls/${pollId}/total-vote-count/`,
};
