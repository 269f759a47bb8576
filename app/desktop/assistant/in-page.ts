import type { WebContents } from "electron";

/** Runs a function in a tab's page. It travels as text, so it may use nothing but its arguments and the page's globals. */
export function inPage<Arguments extends unknown[], Result>(
  page: WebContents,
  script: (...args: Arguments) => Result,
  ...args: Arguments
): Promise<Awaited<Result>> {
  return unlessClosed(page, () => page.executeJavaScript(`(${script})(...${JSON.stringify(args)})`));
}

/** Fails when the page goes first, which can leave a request to it without any answer. */
export async function unlessClosed<Result>(
  page: WebContents,
  ask: () => Promise<Result>,
  message = "The tab was closed.",
): Promise<Result> {
  if (page.isDestroyed()) throw new Error(message);
  let onClose = (): void => undefined;
  const closing = new Promise<never>((_, reject) => {
    onClose = () => reject(new Error(message));
    page.once("destroyed", onClose);
  });
  try {
    return await Promise.race([ask(), closing]);
  } finally {
    if (!page.isDestroyed()) page.off("destroyed", onClose);
  }
}
