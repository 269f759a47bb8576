import { isObject } from "@/kernel/api/loose-values";
import { isChange, type SiteWrite } from "../../saving/site-writes";
import type { SiteBlock } from "../../sites/site-records";

/** Sections with what is on its way to the server, or waits for the network: it would look lost otherwise. */
export function withUnsavedContent(blocks: readonly SiteBlock[], writes: readonly SiteWrite[]): SiteBlock[] {
  const inputs = writes.filter(({ kind, canRetry }) => kind === "blocks" && canRetry).map(({ input }) => input);
  const changes = inputs.filter(isChange);
  return blocks.map((block) =>
    changes.reduce(
      (shown, { id, changes: { content } }) =>
        id === block.id && isObject(content) ? { ...shown, content: { ...shown.content, ...content } } : shown,
      block,
    ),
  );
}
