// Runs in the host page's frame, which the app's main script removes. While scripts are on their way, it looks again later.
if (parent !== window && parent.document.readyState === 'complete') parent.location.reload();
