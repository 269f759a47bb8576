// The assistant's tools that name the page's elements instead of pointing at them.
import { setTimeout as pause } from "node:timers/promises";
import { withoutPanel } from "./capture";
import { guardPage, look, type ActionResult, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import { isFilledText } from "../../../src/assistant/protocol/outside-value";
import { commandPageAgent, type PageCommand } from "./page-agent";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";
import type { PAGE_TOOLS } from "./tool-definitions";

type PageTool = (tab: DrivenTab, input: PlainRecord) => ActionResult | Promise<ActionResult>;

/**
 * The key type is taken from the tool definitions, so a tool that is defined there but not carried
 * out here fails the type check.
 */
export const pageTools: Record<(typeof PAGE_TOOLS)[number]["name"], PageTool> = {
  page_read(tab) {
    guardPage(tab);
    return withoutPanel(tab.page, () => inPage(tab.page, commandPageAgent, { do: "read" }));
  },
  page_click: (tab, { selector }) =>
    isFilledText(selector) ? act(tab, { do: "click", selector }) : { error: "page_click requires a `selector`" },
  // The value only has to be a string: an empty one is allowed and clears the field.
  page_fill: (tab, { selector, value }) =>
    isFilledText(selector) && typeof value === "string"
      ? act(tab, { do: "fill", selector, value })
      : { error: "page_fill requires a `selector` and a `value`" },
  // No selector is not an error here. Null lets the page agent choose the form itself.
  page_submit: (tab, { selector }) => act(tab, { do: "submit", selector: isFilledText(selector) ? selector : null }),
};

async function act(tab: DrivenTab, command: PageCommand): Promise<ActionResult> {
  guardPage(tab);
  const answer = await inPage(tab.page, commandPageAgent, command);
  // A failed command goes back at once, without the pause or a new look at the page.
  if ("error" in answer) return answer;
  // Gives the page a moment to react, so that the look shows the result of the command.
  await pause(250);
  return look(tab, answer.summary);
}
