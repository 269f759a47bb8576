/*
 * Drives AssistantTabs against the local API's scripted assistant, then checks both the log and
 * the data in the world, since a log could claim something that didn't happen. open() shows a
 * screen, loads the texts and connects a store; a further connect() stands for a reload or a
 * second window, because it uses the same storage key. A run is started, card() waits for what it
 * asks, the test answers, and ended() waits until the run is over. The last tests call the
 * attachment and log functions directly.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { loadTexts } from "@/i18n/config";
import { freshFor } from "@/kernel/cache/freshness";
import { agentTabsKey } from "@/kernel/frame/agent-panel-state";
import { runSignOutSteps } from "@/kernel/session/sign-out-steps";
import { findSecurityCheck, passSecurityCheck } from "@/test/bank";
import { openScreen } from "@/test/screen";
import { teachAssistant } from "../../../local-api/assistant/assistant";
import { clientTool, serverTool } from "../../../local-api/assistant/assistant-scripts";
import { beneficiaries } from "../../../local-api/banking/beneficiaries";
import { payments, sendPayment } from "../../../local-api/banking/payments";
import { USERS } from "../../../local-api/seed";
import { permissions } from "../../../local-api/teams";
import { ticketTypes } from "../../../local-api/tickets/inventory";
import texts from "../../../locales/en-GB/agent.json";
import { fetchAgentCapabilities } from "./agent-capabilities";
import { AssistantTabs } from "./assistant-tabs";
import { readAgentAttachment } from "./attachments";
import type { EntryOf, LogContent } from "./log-entry";
import { approvalWarnings } from "../panel/cards/approval-texts";
import { applyRunEvent, newTab, trimRunLog } from "../run/run-log";

/**
 * The sign-out test expects this key to be gone after runSignOutSteps("1"), so both must name the
 * same user.
 */
const storageKey = agentTabsKey("1");
/**
 * Looks every 10 ms, so a quick run costs little time, and gives up after 15 seconds.
 */
const PATIENCE = { timeout: 15_000, interval: 10 };

/**
 * The tab's id is taken once, so the helpers below go on reading this tab after another has become
 * the active one.
 */
function connect() {
  const store = new AssistantTabs({ storageKey });
  onTestFinished(store.connect());
  const tabId = store.getState().activeTabId;
  const log = () => store.tab(tabId)!.log;
  // The cast hides that there may be no such entry yet, so a test has to wait for it before
  // reading its fields.
  const last = <Kind extends LogContent["kind"]>(kind: Kind) =>
    log().findLast((entry) => entry.kind === kind) as EntryOf<Kind>;
  // A closed tab counts as ended too. The result is the assistant's last text.
  const ended = () => vi.waitUntil(() => !store.tab(tabId)?.runId, PATIENCE).then(() => last("thinking")?.text);
  // Asking for "pending" matters where a tab has several runs: the settled card of an earlier run
  // would otherwise be returned at once.
  const card = <Kind extends "approval" | "question" | "user_input" | "file_request">(kind: Kind) =>
    vi.waitUntil(
      () => (last(kind) as { status: string } | undefined)?.status === "pending" && last(kind),
      PATIENCE,
    ) as Promise<EntryOf<Kind>>;
  // startAgentRun resolves once the run has started, so the end has to be awaited separately.
  const answer = (prompt: string, context?: { brand_id: number | null; event_id: number | null }) =>
    store.startAgentRun(prompt, { context }).then(ended);
  return { store, tabId, log, last, ended, card, answer };
}

/**
 * The options go on to openScreen; this is how a test signs in as another user.
 */
async function open(options?: Parameters<typeof openScreen>[1]) {
  const { world } = await openScreen("/event/101/details", options);
  await loadTexts(["agent"]);
  return { world, ...connect() };
}

test("only an approval publishes; refusing and stopping change nothing, and a reload doesn't show them as done", async () => {
  const { world, store, tabId, card, ended, last } = await open();
  const status = () => world.events.find("103")?.status;
  const before = status();
  await store.startAgentRun("Publish event 103");
  const { toolId } = await card("approval");
  expect(store.tab()?.pendingApprovals).toEqual(new Set([toolId]));
  // A run that waits for an approval still occupies its tab.
  await expect(store.startAgentRun("Hello")).rejects.toThrow("already in progress");
  store.approve(tabId, toolId, false);
  expect([await ended(), status()]).toEqual(["I have published nothing.", before]);

  await store.startAgentRun("Publish event 103");
  const stopped = await card("approval");
  store.cancel(tabId);
  await ended();
  expect([last("approval").status, last("done").reason, status()]).toEqual(["cancelled", "cancelled", before]);
  expect(last("tool").error).toBe("This was not completed.");
  // An approval that arrives after the stop finds nothing pending and is turned down.
  expect(store.approve(tabId, stopped.toolId, true)).toBe(false);
  // The new store has only what was saved, and the stopped call has no result there, so it must
  // come back as an error.
  const reloaded = connect();
  await waitFor(() =>
    expect(reloaded.last("tool")).toMatchObject({ status: "error", error: expect.stringMatching(/no result of this/) }),
  );

  await store.startAgentRun("Publish event 103");
  const { toolId: approved } = await card("approval");
  // Stands for data fetched before the approval. It starts with its full 30,000 ms of freshness
  // and has 0 left after the publishing, so lists are read again once the assistant has changed
  // something.
  const state = { dataUpdatedAt: Date.now() };
  const freshness = () => freshFor(30_000)({ state });
  expect(freshness()).toBe(30_000);
  store.approve(tabId, approved, true);
  await ended();
  expect([status(), freshness()]).toEqual(["published", 0]);
});

test("a chart comes back once, in its place, until the user signs out", async () => {
  const { answer, store } = await open();
  await answer("Draw a sales chart");
  const { log, last } = connect();
  // The exact list of kinds fails both on a second chart and on one in another place.
  await waitFor(() =>
    expect(log().map(({ kind }) => kind)).toEqual(["user_prompt", "tool", "chart_artifact", "thinking"]),
  );
  expect(last("chart_artifact").summary).toBe("357 tickets in all");

  // Signing out happens while a question is still open, so it has to end the run as well as clear
  // the storage.
  await store.startAgentRun("Ask me");
  await runSignOutSteps("1");
  await waitFor(() => expect(store.tab()?.runId).toBeNull());
  expect(localStorage.getItem(storageKey)).toBeNull();
});

test("the chats of two windows are both there after a reload, except one that was closed", async () => {
  // Both stores exist before either chat begins, so neither has read the other's chat at its
  // start; saving one must not overwrite the other.
  const [first, second] = [await open(), connect()];
  await first.answer("Where am I?");
  await second.answer("What can you do?");
  // Each call connects a new store, so the titles come from the storage and not from the memory of
  // either window.
  const titles = () =>
    connect()
      .store.getState()
      .tabs.map(({ title }) => title);
  expect(titles()).toEqual(["Where am I?", "What can you do?"]);
  first.store.closeTab(first.tabId);
  expect(titles()).toEqual(["What can you do?", "New chat"]);
});

test("a window that opened while another one's run waited shows what became of it", async () => {
  const { store, tabId, card, ended } = await open();
  await store.startAgentRun("Publish event 103");
  const { toolId } = await card("approval");
  // Connected while the approval is pending: this store finds a call without a result and can't
  // tell yet what became of it.
  const { last } = connect();
  await waitFor(() => expect(last("tool").isUnclear).toBe(true));
  store.approve(tabId, toolId, true);
  await ended();
  // Stands for the user's return to the second window, after which the call must turn from unclear
  // to ok.
  document.dispatchEvent(new Event("visibilitychange"));
  await waitFor(() => expect(last("tool").status).toBe("ok"));
});

test("a prompt from elsewhere runs in a new tab beside a waiting one, whose question takes spoken words", async () => {
  const { store, tabId, card, ended } = await open();
  await store.startAgentRun("Ask me");
  await card("question");
  // The first tab is still waiting for its answer, so the prompt needs a tab of its own. That tab
  // becomes the active one, which is what tab() without an id reads.
  store.ask("Please fail");
  await waitFor(() =>
    expect(store.tab()).toMatchObject({
      title: "Please fail",
      runId: null,
      lastError: expect.stringMatching(/overloaded/),
    }),
  );
  // The spoken sentence isn't word for word an option, yet it has to be taken as "Saturday".
  expect(store.answerQuestionInWords(tabId, "Saturday, please")).toBe(true);
  expect(await ended()).toBe("You chose: Saturday");
});

test("whoever loses the right after the question can't approve it any more", async () => {
  const { world, store, tabId, log, card, ended } = await open({ as: USERS.admin });
  await store.startAgentRun("Publish event 103");
  const { toolId } = await card("approval");
  // The right is withdrawn between the question and the approval, so a check made only when the
  // question was asked would let this through.
  for (const row of permissions(world).all(({ userId }) => userId === USERS.admin.id)) row.enabled = false;
  store.approve(tabId, toolId, true);
  await ended();
  expect(world.events.find("103")?.status).toBe("unpublished");
  expect(log()).toContainEqual(expect.objectContaining({ text: expect.stringContaining("Your role doesn't allow") }));
});

test("nobody is paid but the recipient who was asked for, and the amount is asked for where it is missing or in another currency", async () => {
  const { store, tabId, card, ended } = await open();
  await store.startAgentRun("Pay £40 to Northwind Sound");
  // An unknown name ends the run with an explanation, and no approval is asked for.
  expect(await ended()).toContain("“Northwind Sound” is none of your recipients");
  await store.startAgentRun("Pay €40 to Brightwire Sound & Light");
  // Typed with a thousands separator, the amount must reach the approval as "1250.50".
  store.answerInput(tabId, (await card("user_input")).toolId, "1,250.50");
  expect((await card("approval")).input).toMatchObject({ payee_name: "Brightwire Sound & Light", amount: "1250.50" });
});

test("a payment that the balance doesn't hold isn't made, and isn't said to be", async () => {
  const { world, store, tabId, card, ended } = await open();
  const before = payments(world).all().length;
  await store.startAgentRun("Pay £9,000,000 to Quayside Properties Ltd");
  store.approve(tabId, (await card("approval")).toolId, true);
  // The approval is given and the security check passed, so the balance is what stops this
  // payment.
  await findSecurityCheck();
  await passSecurityCheck(world);
  expect(await ended()).toBe("I have paid nothing.");
  expect(payments(world).all()).toHaveLength(before);
});

test("of two events with one name, the page's is meant, else the next", async () => {
  const { world, store, tabId, card, ended, answer } = await open();
  const opening = world.events.find("101")!;
  const again = { startDate: "2028-01-15 19:00:00", endDate: "2028-01-15 23:00:00", status: "unpublished" as const };
  // A copy of event 101 under another id, with the same name but a later date and not yet
  // published.
  world.events.add({ ...opening, ...again, id: "990" });
  const prompt = `Publish ${opening.displayName}`;
  // The context names the copy, so the approval must be for 990 although 101 bears the same name.
  await store.startAgentRun(prompt, { context: { brand_id: null, event_id: 990 } });
  const { toolId, input } = await card("approval");
  expect(input).toMatchObject({ event_id: 990 });
  store.approve(tabId, toolId, false);
  await ended();
  // Without a context the same words mean event 101.
  expect(await answer(prompt)).toContain("(/event/101) is published already");
});

test("a payment is made after its approval and the bank's check, which names it", async () => {
  const { world, store, tabId, card, ended } = await open();
  const before = payments(world).all().length;
  await store.startAgentRun("Pay £40 to Brightwire Sound & Light");
  store.approve(tabId, (await card("approval")).toolId, true);
  // Either order of amount and recipient will do, but the check has to name both.
  expect((await findSecurityCheck()).textContent).toMatch(/£40.*Brightwire|Brightwire.*£40/);
  await passSecurityCheck(world);
  expect(await ended()).toBe("The payment is on its way.");
  expect(payments(world).all()).toHaveLength(before + 1);
  expect(screen.queryByRole("alert")).toBeNull();
});

test("a payment like an earlier one says so, and isn't made where a colleague was quicker or the account changed", async () => {
  const { world, store, tabId, card, ended, last } = await open();
  const recipient = beneficiaries(world).find("ben_2")!;
  // The amount is in pence: 84_000 is the £840 of the prompt.
  const order = { brandId: "10", beneficiaryId: recipient.id, amount: 84_000, currency: "GBP", createdBy: "1" };
  const pay = () => store.startAgentRun("Pay Brightwire Sound & Light £840 for BW-2291").then(() => card("approval"));
  async function approve(toolId: string) {
    store.approve(tabId, toolId, true);
    await findSecurityCheck();
    await passSecurityCheck(world);
    return ended();
  }
  const first = await pay();
  // The pattern is anchored at both ends, so nothing may follow the account's last digits; there
  // is no earlier payment to warn of yet.
  expect(first.reason).toMatch(/^This moves money .* ending in 0472\.$/);
  // A colleague's payment arrives after the card was shown. The approval rested on a state without
  // it, so the same payment must now fail.
  sendPayment(world, { ...order, reference: "BW-2291" });
  expect(await approve(first.toolId)).toBe("I have paid nothing.");
  expect(last("tool").error).toMatch(/same amount/);

  // The earlier payment is known this time, so the card itself mentions it.
  const second = await pay();
  expect(approvalWarnings(second.reason)).toMatchObject([
    { message: expect.stringMatching(/^You sent them £840\.00 for “BW-2291” on \d+ \w+\.$/) },
  ]);
  // The account changes while the card is open, so what was approved is no longer what would be
  // paid.
  recipient.beneficiary.bank_details.account_number = "55810473";
  expect(await approve(second.toolId)).toBe("I have paid nothing.");
  // A new card shows the present account, and its approval goes through: the likeness to an
  // earlier payment is a warning and not a bar.
  expect(await approve((await pay()).toolId)).toBe("The payment is on its way.");
});

test("whoever publishes an event that is over, or has nothing to sell, is told so", async () => {
  const { world, store, card } = await open();
  // Takes away what the event sells, and the next line moves it into the past, so that both
  // warnings are due. Their order is checked too.
  for (const { id } of ticketTypes(world).with("eventId", "103")) ticketTypes(world).remove(id);
  Object.assign(world.events.find("103")!, { startDate: "2020-01-15 19:00:00", endDate: "2020-01-15 23:00:00" });
  await store.startAgentRun("Publish event 103");
  const warnings = approvalWarnings((await card("approval")).reason);
  expect(warnings.map(({ code }) => code)).toEqual(["nothing_to_sell", "event_over"]);
});

test("what was approved may have gone through although the answer is lost, and isn't asked for again", async () => {
  const network = await openScreen("/event/101/details");
  await loadTexts(["agent"]);
  const { store, tabId, card, ended, last } = connect();
  // Counts how often the tool really ran, whatever the client was told.
  let made = 0;
  function* make() {
    yield* serverTool("create_event", {}, () => ({ summary: `Made ${++made}` }), { approval: "This makes an event." });
  }
  teachAssistant(network.world, "Make it and stop", function* () {
    // Steps through the script by hand. As soon as the tool has run, the store cancels before the
    // next step is passed on, so the work is done but its result doesn't reach the client in the
    // run.
    const steps = make();
    for (let step = steps.next(); !step.done; step = steps.next(yield step.value)) if (made) store.cancel(tabId);
  });
  // Later readings of the conversation are held until release(), which leaves time to see the
  // message that the call may have gone through. The first reading after that fails with 404, so
  // the store has to look again.
  const release = network.hold("conversation_messages");
  network.failNext("GET /api/me/agent/conversation_messages", { status: 404 });
  await store.startAgentRun("Make it and stop");
  store.approve(tabId, (await card("approval")).toolId, true);
  await ended();
  expect(last("tool").error).toMatch(/may have gone through/);
  release();
  // The server may need a moment until it can tell.
  await waitFor(() => expect(last("tool")).toMatchObject({ status: "ok", summary: "Made 1" }), PATIENCE);

  // A server that tells a call only once it makes it, behind a gateway that gave up before.
  teachAssistant(network.world, "Make it slowly", function* () {
    const call = { tool_id: "slow", tool_name: "create_event", input: {} };
    yield { event: "approval", data: { ...call, reason: "This makes an event." } };
    yield { event: "tool_use", data: call };
    yield { event: "tool_result", data: { ...call, result: { success: true, data: { summary: "Made slowly" } } } };
  });
  await store.startAgentRun("Make it slowly");
  await card("approval");
  // The server carries the request out although the client gets a 504, so the truth can be learnt
  // only from the conversation.
  network.failNext("resume_stream", { status: 504, isCarriedOut: true });
  store.approve(tabId, "slow", true);
  await ended();
  expect(last("error").message).toBe("The connection to the assistant broke off.");
  await waitFor(() => expect(last("tool")).toMatchObject({ status: "ok", summary: "Made slowly" }), PATIENCE);

  teachAssistant(network.world, "Make it and fail", function* () {
    yield* make();
    yield { event: "error", data: { message: "Overloaded" } };
  });
  await store.startAgentRun("Make it and fail");
  store.approve(tabId, (await card("approval")).toolId, true);
  await ended();
  store.retry(tabId);
  await ended();
  // The first run left the count at 1 and this one raised it to 2. It is still 2 after the retry,
  // whose prompt asks the assistant to carry on instead of starting over.
  expect([made, last("user_prompt").text]).toEqual([2, expect.stringMatching(/carry on from there/)]);
});

test("a flyer becomes a draft, and the page moves to it but never to another site", async () => {
  const { world, store, tabId, card, ended, answer, last } = await open();
  // Stands in for the router and records each path, while the address still changes.
  const push = vi.fn((path: string) => history.pushState(null, "", path));
  vi.stubGlobal("__ksRouter", { push });
  onTestFinished(() => void Reflect.deleteProperty(window, "__ksRouter"));
  await store.startAgentRun(texts.quickPrompts.createEventFromFlyerBrand.prompt);
  // The extension is in capitals, so the check of file types has to ignore case.
  store.answerFile(tabId, (await card("file_request")).toolId, new File(["picture"], "flyer.PNG"));
  store.answerInput(tabId, (await card("user_input")).toolId, "Spring Fling");
  store.approve(tabId, (await card("approval")).toolId, true);
  await ended();
  const made = world.events.all().at(-1);
  expect(made).toMatchObject({ displayName: "Spring Fling", imageURL: expect.any(String) });

  // Both begin with a slash like a path of the dashboard, yet a browser takes them for another
  // host, since it reads a backslash there as a slash.
  for (const path of ["//evil.example", String.raw`/\evil.example`]) {
    teachAssistant(world, path, function* () {
      yield* clientTool("desktop_navigate", { path });
    });
    await answer(path);
    expect(last("tool").error).toMatch(/requires a dashboard-relative path/);
  }
  // The full list of calls holds the draft's page alone, so neither refused path got as far as the
  // router.
  expect(push.mock.calls).toEqual([[`/event/${made?.id}/details`]]);
  expect(await answer("Look at this")).toMatch(/needs the desktop app/);
  expect(await answer("Find the venue Hall")).toMatch(/The best match/);
});

test("every quick prompt has a script, and answers keep to the user's role", async () => {
  const { store } = await open();
  const { whatCanYouDo: _introduction, ...quickPrompts } = texts.quickPrompts;
  await Promise.all(
    Object.values(quickPrompts).map(async ({ prompt }) => {
      // A tab takes one run at a time, so each prompt gets its own and they can run side by side.
      const tabId = store.addTab();
      await store.startAgentRun(prompt, { tabId });
      const log = () => store.tab(tabId)!.log;
      // A script may end or stop at a question; either shows that the prompt was understood.
      await vi.waitUntil(
        () => log().some((entry) => entry.kind === "done" || ("status" in entry && entry.status === "pending")),
        PATIENCE,
      );
      // The log is searched as one string, so an error or a fallback answer anywhere in it fails
      // the test. Fields that are undefined vanish in JSON, so that word can match only inside a
      // text.
      expect(JSON.stringify(log())).not.toMatch(/local assistant|"error"|undefined|do you mean|doesn't allow/);
    }),
  );
  const promoter = await open({ as: USERS.promoter });
  expect(await promoter.answer("Show the recent orders")).toMatch(/doesn't allow/);
  expect(await promoter.answer("How did it go?")).not.toMatch(/Revenue|sold/);
  expect(await fetchAgentCapabilities({ brand_id: null, event_id: 101 })).toMatchObject({ writesEligible: false });
});

test("on the desktop the shell runs it, and a refused start leaves the tab idle", async () => {
  const { store, tabId, last } = await open();
  const hearers = new Set<(event: object) => void>();
  // The first start succeeds and the second is refused, in the order of the calls below.
  const agent = {
    start: vi
      .fn<() => Promise<void>>()
      .mockResolvedValueOnce()
      .mockRejectedValueOnce(new Error("Another run is active")),
    approve: vi.fn<() => void>(),
    cancel: vi.fn<() => void>(),
    // Returns the function that unsubscribes the listener.
    onEvent: (hear: (event: object) => void) => (hearers.add(hear), () => hearers.delete(hear)),
  };
  Object.assign(window, { desktop: { agent } });
  onTestFinished(() => void delete window.desktop);
  await store.startAgentRun("Send the email");
  const { runId } = store.tab()!;
  expect(runId).toMatch(/^run-\d+-\d+$/);
  // The second id belongs to no run of this tab. Its event comes last, so if it were let in,
  // last("approval") would return it and the check of approve below would fail.
  for (const id of [runId, "run-1-1"])
    for (const hear of hearers)
      hear({ runId: id, type: "awaiting_approval", toolId: id, toolName: "send_email", input: {}, reason: "" });
  store.approve(tabId, last("approval").toolId, true);
  expect(agent.approve).toHaveBeenCalledWith(runId, runId, true);

  // The first tab is still waiting for its approval, so the refused start needs another one.
  store.addTab();
  await expect(store.startAgentRun("Hello")).rejects.toThrow("Another run is active");
  expect(store.tab()).toMatchObject({ runId: null, starting: false, lastError: "Another run is active" });
  // Closing a tab whose run is waiting must also stop that run in the shell.
  store.closeTab(tabId);
  expect(agent.cancel).toHaveBeenCalledWith(runId);
});

test("a recorded turn shows what was heard, and a refused one leaves nothing", async () => {
  const { store, ended, log } = await open();
  // The empty recording is refused before anything reaches the log, so the tab can be used again
  // at once.
  await expect(store.startVoiceRun({ audio: new Blob([]), extension: "webm" })).rejects.toThrow(/No speech was heard/);
  expect([log(), store.tab()?.runId]).toEqual([[], null]);
  await store.startVoiceRun({ audio: new Blob(["sound"]), extension: "webm" });
  expect(await ended()).toContain("Tickets sold in all: **357**");
  expect(log()[0]).toMatchObject({ kind: "user_prompt", text: "How did it go?" });
});

test("files that can't be attached say why", async () => {
  await open();
  // One usable file, then one for each refusal: the type, no content, and the size. 6 << 20 is
  // 6,291,456 bytes, which is 6 MB and over the limit of 5.
  const files = [
    new File(["x"], "a.PNG"),
    new File(["x"], "b.exe"),
    new File([], "c.png"),
    new File([new Uint8Array(6 << 20)], "d.pdf"),
  ];
  expect(await Promise.all(files.map(readAgentAttachment))).toMatchObject([
    { attachment: { source: { media_type: "image/png", data: "eA==" } } },
    { error: expect.stringMatching(/^\.exe files are not supported/) },
    { error: "This file is empty." },
    { error: "This file is 6 MB. The limit is 5 MB." },
  ]);
});

// Capitals stand for entries that are to be kept, as they sort before "a". Cutting "AbCde" to
// three drops b and d, the oldest of the others; "ABCD" has no others, so its oldest entry goes.
test.each([
  ["AbCde", "ACe"],
  ["ABCD", "BCD"],
])("a log of %s, cut to three, keeps %s", (entries, kept) => {
  expect(trimRunLog(entries.split(""), (entry) => entry < "a", 3).join("")).toBe(kept);
});

// The first words name the tab, with the line break turned into a space, and later words leave
// that title alone.
test("a conversation that the server has named before its spoken words arrive is called after them", async () => {
  await loadTexts(["agent"]);
  const tab = applyRunEvent(newTab({ conversationId: "7" }), { type: "transcript", text: "How are\nsales?" });
  expect(applyRunEvent(tab, { type: "transcript", text: "And refunds?" }).title).toBe("How are sales?");
});
