import type { PollGroup, PollGroupSummary } from '@features/engagement/polls/data/poll.model';
import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { modulesOf } from '../../platform/modules';
import { livePollGroupsOf, livePollingModuleOf, moduleSurveysOf, pollGroupsOf } from './records';

function summary({ id, title, polls }: PollGroup): PollGroupSummary {
  return { id, title, polls: polls.map((poll) => poll.id) };
}

export function registerPollEndpoints({ api }: Routers): void {
  api.get('/pollgroups/', (c) =>
    c.json(
      pollGroupsOf(c.var.event).map((group) => ({
        ...summary(group),
        livepollgroup: group.livepollgroup,
        login_required: group.login_required,
      })),
    ),
  );

  api.get('/pollgroups/:id/', (c) => c.json(findByIdOr404(pollGroupsOf(c.var.event), c.req.param('id'))));

  api.get('/livepollgroups/:id/', (c) => c.json(findByIdOr404(livePollGroupsOf(c.var.event), c.req.param('id'))));

  api.get('/modules/:id/livepolling/', (c) => {
    const { id } = findByIdOr404(modulesOf(c.var.event), c.req.param('id'));
    return c.json({ id, module: id, ...livePollingModuleOf(c.var.event) });
  });

  api.get('/modules/:id/survey/', (c) => {
    const { id } = findByIdOr404(modulesOf(c.var.event), c.req.param('id'));
    return c.json({ id, module: id });
  });

  api.get('/modules/:id/survey/pollgroups/', (c) => {
    const { event } = c.var;
    findByIdOr404(modulesOf(event), c.req.param('id'));
    return c.json(moduleSurveysOf(event).map((id) => summary(findByIdOr404(pollGroupsOf(event), id))));
  });
}
