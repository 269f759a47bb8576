import { focusManager } from "@tanstack/react-query";

/**
 * Keeps something going while this tab is in front, until the function that it answers is called. A browser has few
 * connections to one server, and the streams of a dozen tabs in the background would take them all.
 */
export function whileInFront(start: () => () => void): () => void {
  let stop: (() => void) | undefined;
  function look(): void {
    if (focusManager.isFocused()) stop ??= start();
    else {
      stop?.();
      stop = undefined;
    }
  }
  look();
  const unwatch = focusManager.subscribe(look);
  return () => {
    unwatch();
    stop?.();
  };
}
