import { wordOf } from "@/kit/values/word-of";

/** Whether this word for the state of the server's work says that it goes on. Any other may be an end of it. */
export const isAtWork = (state: string): boolean =>
  /^(created|queued|pending|running|processing|in_progress)$/.test(wordOf(state));
