import { Subject } from 'rxjs';
import { expect, test } from 'vitest';
import { coalesceReloads } from './coalesce-reloads';

test('a burst during a reload causes one more reload, for its last trigger', () => {
  const triggers = new Subject<string>();
  const reloads = new Map<string, Subject<never>>();
  const reload = (trigger: string) => {
    const answer = new Subject<never>();
    reloads.set(trigger, answer);
    return answer;
  };
  triggers.pipe(coalesceReloads(reload)).subscribe();

  for (const trigger of ['a', 'b', 'c', 'd']) triggers.next(trigger);
  expect([...reloads.keys()]).toEqual(['a']);

  reloads.get('a')?.complete();
  reloads.get('d')?.complete();
  expect([...reloads.keys()]).toEqual(['a', 'd']);

  triggers.next('e');
  expect([...reloads.keys()]).toEqual(['a', 'd', 'e']);
});
