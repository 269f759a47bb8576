/*
 * Plays whole assistant runs in a started shell, against the local API and an assistant that
 * follows a script. A `Panel` stands for the assistant's panel in one tab: it starts runs, answers
 * what they ask and collects their events. The tests then compare what the panel heard with what
 * the page shows and what the audit log holds. Waiting for an event moves the panel's reading
 * place forward, so waits must stand in the order in which the events arrive. Each test starts a
 * shell of its own.
 */
import { readdirSync, readFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { clientTool, say } from "../../../local-api/assistant/assistant-scripts.ts";
import { scaHeaders } from "../../../local-api/banking/security.ts";
import { until } from "../test-shell";
import { inTurn, Panel, startAssistantShell, USER } from "./test-runs";

const MINUTE = 60_000;

test("a run looks, clicks, types and sends a form once that is approved, and its audit folder tells it all", async () => {
  const { shell, panel } = await startAssistantShell();
  const [name, add] = [await panel.middleOf("#name"), await panel.middleOf("#add")];
  const runId = await panel.start(
    function* () {
      // Four tool calls in all: a look, a click into the name field, the typing, and the click
      // that sends the form. The counts and the positions in `results` below rest on this order.
      yield* clientTool("computer", { action: "screenshot" });
      yield* clientTool("computer", { action: "left_click", coordinate: name });
      yield* clientTool("computer", { action: "type", text: "Zoë Quill" });
      const { ok, screenshot } = yield* clientTool("computer", { action: "left_click", coordinate: add });
      yield* say(ok && screenshot ? "She is on the list." : "That failed.");
    },
    { runId: "run-1-2" },
  );
  expect(runId).toBe("run-1-2");

  const asked = await panel.next("awaiting_approval");
  // The user is shown the fields as a reader sees them: the password, which is filled in, as dots,
  // and the ticket by its label "Standing", not by its value "1".
  const _fields = { Name: "Zoë Quill", Password: "•••", Ticket: "Standing" };
  expect(asked.input).toMatchObject({ _hit_label: "Add guest", _fields });
  // The click that was asked about must not have sent the form yet.
  expect(await panel.page.textContent("#added")).toBe("");
  await panel.call("approve", runId, asked.toolId, true);
  const { reason, text, results } = await panel.outcome();
  expect([reason, text]).toEqual(["end_turn", "She is on the list."]);
  // The page's own handler adds the name, " in " and the value of the ticket. The first option is
  // selected, with the value 1, and one entry shows that the form was sent once.
  expect(await panel.page.textContent("#added")).toBe("Zoë Quill in 1;");
  expect(results[1]?.summary).toBe(`left_click at (${name[0]}, ${name[1]})`);

  const stored = await panel.call("readPastRun", runId, USER);
  // Each of the four calls brought a screenshot, so both counts are 4.
  expect(stored?.metadata).toMatchObject({ toolCallCount: 4, screenshotCount: 4, reason: "end_turn" });
  expect(stored?.metadata.usage?.output_tokens).toBeGreaterThan(0);
  const told = panel.events.map(({ type }) => type);
  // The panel hears one event more than the log keeps: "conversation", which goes to the tab
  // without being recorded. The rest must agree in kind and order.
  expect(told).toEqual(["conversation", ...(stored?.events.map(({ type }) => type) ?? [])]);
  // The log holds a path in place of the picture, and that path is the key under which
  // `screenshots` returns it.
  expect(stored?.screenshots[String(stored.events[1]?.screenshot_path)]).toBe(results[0]?.screenshot);
  const runs = join(shell.userData, "agent-runs");
  const folder = join(runs, readdirSync(runs)[0]!, runId);
  expect(readdirSync(folder).toSorted()).toEqual(["events.jsonl", "metadata.json", "screenshots"]);
  // The name was typed by a tool and also stood among the form's fields, so this covers the input
  // of the call, its summary and the approval.
  expect(readFileSync(join(folder, "events.jsonl"), "utf8")).not.toContain("Quill");
  // This path would lead back to the same folder if it were joined unchecked. As a run id it finds
  // nothing.
  expect(await panel.call("readPastRun", `../agent-runs/${runId}`, USER)).toBeNull();

  // Runs belong to one user: another one can't list or read them, and forgetting her own leaves
  // these in place.
  expect(await panel.call("listPastRuns", "grace")).toEqual([]);
  expect(await panel.call("readPastRun", runId, "grace")).toBeNull();
  await panel.call("forgetPastRuns", "grace");
  expect(await panel.call("listPastRuns", USER)).toMatchObject([{ runId }]);
});

test("an approval that nobody answers is denied after five minutes, and a late one changes nothing", async () => {
  const { shell, panel } = await startAssistantShell();
  const runId = await panel.start("Send the email");
  const { toolId } = await panel.next("awaiting_approval");
  // Moves the shell's clock instead of waiting. After four minutes the approval is still the last
  // event; the fifth one lets it run out.
  shell.clock.advance(4 * MINUTE);
  expect((await panel.call("readPastRun", runId, USER))?.events.at(-1)?.type).toBe("awaiting_approval");
  shell.clock.advance(MINUTE);
  await panel.call("approve", runId, toolId, true);
  // Exactly one result: the approval that came too late neither carries out the call nor adds a
  // second one.
  expect(await panel.outcome()).toMatchObject({
    reason: "end_turn",
    text: "I have sent nothing.",
    results: [{ ok: false, error: "No decision in 5 minutes — auto-denied." }],
  });
});

test("questions, help and the bank's check reach the server; the bank's secrets never reach the disk", async () => {
  const { shell, panel } = await startAssistantShell();
  const asking = await panel.start("Ask me");
  const selected = [{ label: "Saturday", value: "Saturday" }];
  const question = await panel.next("awaiting_user_question");
  await panel.call("answerUserQuestion", asking, question.toolId, { selected, otherText: null, isOther: false });
  expect((await panel.outcome()).text).toBe("You chose: Saturday");

  // The second call has no input and fails, which must not stop the script. The first shows that
  // the panel sees the user's answer in full, while the log further down must not hold it.
  const helping = await panel.start(inTurn(["request_help", { question: "The door code?" }], ["ask_user_question"]));
  await panel.call("answerUserInput", helping, (await panel.next("awaiting_user_input")).toolId, "4711-door");
  expect((await panel.outcome()).results).toMatchObject([{ ok: true, summary: "4711-door" }, { ok: false }]);

  const paying = await panel.start("Pay £250 to Brightwire Sound & Light");
  await panel.decide(true);
  const check = await panel.next("awaiting_sca");
  // Taken from the local bank, so that the server accepts the check and the payment goes through.
  const token = scaHeaders(shell.server.world)["x-sca-token"];
  await panel.call("answerSca", paying, check.toolId, { status: "verified", token });
  expect((await panel.outcome()).text).toBe("The payment is on its way.");

  const stored = JSON.stringify([
    await panel.call("readPastRun", helping, USER),
    await panel.call("readPastRun", paying, USER),
  ]);
  // Makes sure that the payment is in the log at all. Without this, an empty log would pass the
  // search for secrets too.
  expect(stored).toContain("create_transfer");
  for (const secret of ["4711-door", check.scaSessionCode, token]) expect(stored).not.toContain(secret);

  await panel.start("Draw a chart");
  expect((await panel.outcome()).results[0]?.chart).toMatchObject({ type: "donut", title: "Events by brand" });
});

// Two different moments: the run is idle and waits for the user, or a tool is in the middle of its
// work, here a key held down for two seconds.
test.each([
  ["while it waits for approval", inTurn(["page_submit"]), "awaiting_approval"],
  ["while a key is held", inTurn(["computer", { action: "hold_key", text: "a", duration: 2 }]), "tool_use"],
] as const)("a tab that closes %s ends its run and harms nothing else", async (_, script, moment) => {
  const { shell, panel: staying } = await startAssistantShell();
  // The run is in a second tab, so that the first one is still there to read the log once the tab
  // has closed.
  const leaving = await Panel.in(shell, await shell.openTab());
  const runId = await leaving.start(script);
  await leaving.next(moment);
  shell.chooseFromMenu("Close Tab");

  // Closing the tab only sets the end going, so the list is read again until the run stands there
  // as cancelled.
  await until(async () =>
    expect(await staying.call("listPastRuns", USER)).toMatchObject([{ runId, reason: "cancelled" }]),
  );
  // The same id is accepted again, which shows that the host has let go of the closed tab's run.
  expect(await staying.start("Look at this", { runId })).toBe(runId);
  expect((await staying.outcome()).text).toBe("I have had a look at this tab.");
});

test("a tab has one run at a time, and forgetting the past ends the runs of all tabs", async () => {
  const { shell, panel } = await startAssistantShell();
  const other = await Panel.in(shell, await shell.openTab());
  // A prompt alone is not enough: `apiBase` is missing.
  await expect(panel.page.evaluate("desktop.agent.start({ prompt: 'Hello' })")).rejects.toThrow(
    "agent:start requires { prompt, apiBase }",
  );
  const runId = await panel.start("Send the email", { runId: "../../elsewhere" });
  expect(runId).toMatch(/^run-\d+-\d+$/);
  await expect(panel.start("Hello")).rejects.toThrow("Another agent run is already active on this tab.");
  // The other tab has no run of its own, so it passes the first check and is stopped by the id.
  await expect(other.start("Hello", { runId })).rejects.toThrow(`runId ${runId} is already in use`);

  const { toolId } = await panel.next("awaiting_approval");
  // Comes from the wrong tab and has no effect. The empty `results` below show that the email tool
  // was not carried out.
  await other.call("approve", runId, toolId, true);
  await panel.call("cancel", runId);
  expect(await panel.outcome()).toMatchObject({ reason: "cancelled", results: [], error: undefined });

  await panel.start("Send the email");
  await panel.next("awaiting_approval");
  await other.call("forgetPastRuns", USER);
  expect((await panel.outcome()).reason).toBe("cancelled");
  expect(await other.call("listPastRuns", USER)).toEqual([]);
  // Nothing of the first tab's runs was told to the second, although it sent requests about them.
  expect(other.events).toEqual([]);
});

test("failures end a run with their message, and the session goes to no host that a page names", async () => {
  const { shell, panel } = await startAssistantShell();
  await panel.start("Please fail");
  expect(await panel.outcome()).toMatchObject({ reason: "error", error: expect.stringContaining("overloaded") });

  let visits = 0;
  const stranger = createServer((_request, response) => void (visits++, response.end()));
  // Port 0 lets the system pick a free port, so the address is read after the server listens.
  await new Promise<void>((listening) => stranger.listen(0, "127.0.0.1", listening));
  onTestFinished(() => void stranger.close());
  const address = stranger.address();
  const host = `127.0.0.1:${typeof address === "object" && address?.port}`;
  // A foreign host; the right address placed before an "@", where a URL reads it as name and
  // password and takes the foreign host behind it; the right host with a "?", which would turn
  // every path added to it into a query; and no address at all.
  for (const apiBase of [`http://${host}`, `${shell.server.url}@${host}`, `${shell.server.url}/?`, ""]) {
    await panel.start("Hello", { apiBase });
    expect((await panel.outcome()).error).toBe("The assistant talks to the platform's own API only.");
  }
  // The message alone would not show that no request went out first. The stranger counts each one.
  expect(visits).toBe(0);

  // Drops the stored session, so the next run asks the API without it and is turned away.
  await panel.page.evaluate(() => localStorage.clear());
  await panel.start("Hello");
  expect((await panel.outcome()).error).toContain("Agent stream failed (HTTP 401)");
});

test("a page that is no dashboard tab can neither start, read nor forget runs", async () => {
  const { shell, panel } = await startAssistantShell();
  const runId = await panel.start("Send the email");
  const { toolId } = await panel.next("awaiting_approval");

  // The same bridge, in a tab that has come to show something else.
  const { contents, page } = await shell.openTab();
  await contents.loadURL(`${shell.server.url}/`);
  const stranger = await Panel.in(shell, { contents, page });
  // Both go over channels that send no answer, so nothing is thrown here. That they did nothing
  // shows at the end, where the first tab can still decide.
  await stranger.call("approve", runId, toolId, true);
  await stranger.call("cancel", runId);
  // Three ways to be turned away: the error given for starting, the general one where none is
  // given, and an empty value for reading.
  await expect(stranger.start("Hello")).rejects.toThrow("Agent is restricted to Kestrune dashboard tabs");
  await expect(stranger.call("forgetPastRuns", USER)).rejects.toThrow("Only dashboard tabs");
  expect(await stranger.call("listPastRuns", USER)).toEqual([]);
  expect(await stranger.call("readPastRun", runId, USER)).toBeNull();

  await panel.call("approve", runId, toolId, false);
  expect(await panel.outcome()).toMatchObject({ reason: "end_turn", text: "I have sent nothing." });
});
