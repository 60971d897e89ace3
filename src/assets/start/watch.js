// Runs in the host page's frame, which the app's main script removes. Every phone in the hall may be waiting, so each start
// in vain makes the next pause longer.
const failedStarts = parent.history.state?.startsInVain ?? 0;

function reload() {
  // Scripts may still be on their way.
  if (parent.document.readyState !== 'complete') return;
  parent.history.replaceState({ ...parent.history.state, startsInVain: failedStarts + 1 }, '');
  parent.location.reload();
}

if (parent !== window) setInterval(reload, Math.min(2 ** failedStarts, 60) * 500 * (1 + Math.random()));
