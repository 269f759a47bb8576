// The shell's side of a run: its connection to the API, and the tab that its tools drive.
import { runTurn, turnOf, type RunSide, type ToolCall } from "../../../src/assistant/protocol/run-loop";
import type { AgentRun } from "./agent-run";
import { readSessionHeader, trustedApiBase } from "./api-access";
import { holdWhatLeaves } from "../driven-pages";
import { driveTab } from "./computer";
import { dispatchOwnTool } from "./dispatch";
import { SENDS_A_FORM, useOf, type Use } from "./form-approval";
import { endHolds, holdingChanges } from "./held-changes";
import { inPage } from "./in-page";
import type { AgentToolResult } from "../../../src/assistant/protocol/run-records";
import { AgentStreamClient } from "./stream-client";
import { CLIENT_TOOLS } from "./tool-definitions";
import { leaveField, watchFields, writesText, writtenTexts } from "./written-texts";

const LEAVES = "This leads outside the dashboard. Whoever is there can read the whole address.";
const REFUSED =
  "The user did not approve an address in this text, so the page can't load it. Take it out of the field.";
const LEFT = "The field was left afterwards, which may have saved it. Click it to go on in it.";

/** Never fails, and always ends with one "done". */
export const runAgent = (run: AgentRun): Promise<void> => runTurn(run, shellSide(run));

/**
 * Prepares the tab and the connection, and hands `runTurn` the callbacks it works with. The
 * address is checked before a client exists, so a refused one is never contacted; the error thrown
 * here ends the run and shows in its panel.
 */
async function shellSide(run: AgentRun): Promise<RunSide> {
  const { page, request, signal } = run;
  const apiBase = trustedApiBase(request.apiBase);
  if (!apiBase) throw new Error("The assistant talks to the platform's own API only.");
  const client = new AgentStreamClient(page.session, apiBase);
  const tab = await driveTab(page, signal);
  // Counts the addresses asked about, so that each approval has its own id within the run:
  // "outside-1", "outside-2" and so on.
  let reached = 0;
  const { letGo, startWriting } = holdWhatLeaves(page, request.prompt, (address) =>
    run.waits.forApproval(run, `outside-${++reached}`, "reach_outside", { address }, LEAVES),
  );
  // `RunHost` aborts this signal after a normal end too, so the hold on the page is let go however
  // the run ends.
  signal.addEventListener("abort", letGo);

  // The header is read anew for each request, unless the page is just loading. Without any, the cookies may still do.
  let session = {};
  const readSession = async () => (session = await readSessionHeader(page, request.apiBase).catch(() => session));

  // Carries out a call. One that writes text is bracketed: the hold for writing and the watch on
  // the fields start before the tool, and the texts are read and judged after it. Started later,
  // they would miss what the tool wrote.
  async function dispatch(call: ToolCall): Promise<AgentToolResult> {
    if (!writesText(call)) return dispatchOwnTool(run, tab, call);
    const endWriting = startWriting();
    await inPage(page, watchFields).catch(() => undefined);
    const result = await dispatchOwnTool(run, tab, call);
    const texts = await inPage(page, writtenTexts).catch(() => []);
    const mayStay = await endWriting(texts);
    // Keeps the fields that save by themselves, as pairs of name and text. A text with `savesAs`
    // "Title" and `now` "Gig" gives [["Title", "Gig"]], and later `_fields` { Title: "Gig" }; one
    // without `savesAs` gives nothing.
    const saving = texts.flatMap(({ savesAs, now }) => (savesAs ? [[savesAs, now]] : []));
    if (saving.length) {
      // What the field saves is asked about now, and not saved by the user's next click.
      if (use) use.input._fields = Object.fromEntries(saving);
      await inPage(page, leaveField).catch(() => undefined);
    }
    const left = saving.length ? ` ${LEFT}` : "";
    // A refused address outweighs a tool that succeeded: the assistant gets an error and must take
    // the text out. `LEFT` is added if the field was left too, as the next attempt then has to
    // click it first.
    if (!mayStay) return { ok: false, error: REFUSED + left };
    return result.ok && left ? { ...result, summary: `${result.summary}.${left}` } : result;
  }

  /** Of the call that is carried out next. */
  let use: Use | undefined;
  // The call that was asked about last, compared by identity. Asking again about the same object
  // tells `useOf` so; an equal call in a new object counts as new.
  let lookedAt: ToolCall | undefined;
  return {
    // The header is read when the stream is first pulled, just before its request, and again for
    // each resume.
    async *open() {
      yield* client.stream(turnOf(request, CLIENT_TOOLS), await readSession(), signal);
    },
    async *resume(runId, body) {
      yield* client.streamResume(runId, body, await readSession(), signal);
    },
    // Must run before `carryOut` for the same call, since it sets the `use` that `carryOut` and
    // `dispatch` read. A use that sends no form needs no approval at this point, but it is kept
    // all the same.
    async needsApproval(call) {
      use = await useOf(tab, call, call === lookedAt);
      lookedAt = call;
      return use?.sendsForm ? { input: use.input, reason: SENDS_A_FORM } : undefined;
    },
    async carryOut(call, { isApproved }) {
      const carryOut = () => dispatch(call);
      // A use without approval runs under `holdingChanges`, which gets the input as `useOf`
      // completed it. An approved call ends the holds in the page first and then runs, and a call
      // without a use runs directly.
      if (use && !isApproved) return holdingChanges(run, tab, { ...call, input: use.input }, carryOut);
      if (isApproved) await inPage(page, endHolds);
      return carryOut();
    },
  };
}
