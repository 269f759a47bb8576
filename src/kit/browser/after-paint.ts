/** Runs once the browser has drawn what stands now, and rests. For an effect: the answer takes it back. */
export function afterPaint(run: () => void): () => void {
  let isWanted = true;
  const runIfWanted = () => isWanted && run();
  requestAnimationFrame(() => {
    if (!globalThis.requestIdleCallback) setTimeout(runIfWanted);
    else requestIdleCallback(runIfWanted, { timeout: 3000 });
  });
  return () => void (isWanted = false);
}
