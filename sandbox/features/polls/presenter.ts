import type { LivePollGroup } from '@features/engagement/polls/data/poll.model';
import { escapeMarkup, outsidePage } from '../../http/outside-page';
import { findByIdOr404, valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { updateLivePollGroup, livePollGroupsOf, pollGroupsOf } from './records';

function controlsOf(event: SandboxEvent, id: string): [label: string, changes: Partial<LivePollGroup>][] {
  const { polls, intermissions } = findByIdOr404(
    pollGroupsOf(event),
    findByIdOr404(livePollGroupsOf(event), id).pollgroups[0],
  );
  return [
    ...[...polls, ...intermissions]
      .sort((a, b) => a.order - b.order)
      .map((item): [string, Partial<LivePollGroup>] =>
        'poll_type' in item
          ? [item.title, { content_type: 'poll', object_id: item.id, can_answer: true }]
          : ['Intermission', { content_type: 'pollintermission', object_id: item.id }],
      ),
    ['Close the poll', { can_answer: false }],
    ['Show nothing', { object_id: null }],
  ];
}

/** Adds a page that simulates the staff's remote control. Developers run a live poll there. */
export function registerPresenterEndpoints({ site }: Routers): void {
  site.on(['GET', 'POST'], '/outside/presenter/:app/:id', (c) => {
    const { app, id } = c.req.param();
    const event = valueOr404(c.var.platform.findEvent(app));
    const controls = controlsOf(event, id);
    if (c.req.method === 'POST') updateLivePollGroup(event, id, valueOr404(controls[Number(c.req.query('press'))])[1]);
    const buttons = controls.map(
      ([label], index) => `<button formaction="?press=${index}">${escapeMarkup(label)}</button>`,
    );
    return c.html(outsidePage('Presenter', `<form method="post" style="display: contents">${buttons.join('')}</form>`));
  });
}
