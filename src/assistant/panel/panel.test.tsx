/*
 * Drives the assistant's panel through the rendered screen, against the local API that the tests
 * can script. Most tests start with `openPanel`, which adds the message box and an `ask` helper to
 * what `openScreen` returns. A test that needs a turn of its own hands `teachAssistant` a
 * generator under a prompt, and does so before it asks that prompt. Results are read from visible
 * text, roles and titles, or from `sent`, which gives the requests that went to a path.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { teachAssistant } from "../../../local-api/assistant/assistant";
import { clientTool, say, serverTool } from "../../../local-api/assistant/assistant-scripts";

async function openPanel() {
  const opened = await openScreen("/event/101/tickets");
  await press("Orin assistant");
  // The wait may last 30 seconds instead of the library's default of one, so a panel that is slow
  // to appear the first time doesn't fail the test.
  const box = await screen.findByLabelText<HTMLTextAreaElement>("Message to Orin", {}, { timeout: 30_000 });
  async function ask(prompt: string) {
    // Every call waits for this button, so a test that asks twice can't type its second prompt
    // while the button is absent.
    await screen.findByRole("button", { name: "Stock left" });
    await opened.user.type(box, `${prompt}{Enter}`);
  }
  return { ...opened, box, ask };
}

function attach(...files: [name: string, content: string][]) {
  const target = { files: files.map(([name, content]) => new File([content], name)) };
  // All files of a call arrive in one change event, which makes them one batch. The event is fired
  // on the input directly, and the panel has to be open, or there is no input to find.
  fireEvent.change(document.querySelector("[data-ksa-panel] input[type=file]")!, { target });
}

test("a file that won't do ends its batch, and a batch over the limit is refused whole", async () => {
  const { ask, sent } = await openPanel();
  // `b.exe` ends the batch in the middle: `a.PNG` before it stays attached, while `c.png` after it
  // is never taken. The capital extension shows that case doesn't matter.
  attach(["a.PNG", "a"], ["b.exe", "b"], ["c.png", "c"]);
  await screen.findByText(/^b\.exe: \.exe files are not supported/);
  attach(["empty.png", ""]);
  await screen.findByText("empty.png: This file is empty.");
  // `a.PNG` holds one of the four places, so 4 - 1 = 3 are left. Four files don't fit, and not
  // even the first three are taken.
  attach(["1.png", "1"], ["2.png", "2"], ["3.png", "3"], ["4.png", "4"]);
  await screen.findByText("You can attach 3 more files. The limit is 4.");
  await ask("Where am I?");
  await screen.findByText("Finished");
  // An array in `toMatchObject` must match in length too, so this proves one request with one
  // attachment, the base64 of "a". Any leftover of the refused files would fail here.
  expect(sent("agent/stream")).toMatchObject([{ attachments: [{ source: { data: btoa("a") } }] }]);
  expect(screen.queryByRole("button", { name: "Remove a.PNG" })).toBeNull();
});

test("the arrow keys walk through earlier prompts, and an unsent message outlives closing", async () => {
  const { ask, box, user } = await openPanel();
  await ask("Where am I? a");
  await ask("Where am I? b");
  const shown = [];
  // The third Up stays on the oldest prompt, "a", rather than wrapping round. The second Down
  // steps past the newest, "b", to the empty box, whose last character is the empty string.
  for (const key of ["Up", "Up", "Up", "Down", "Down"]) {
    await user.keyboard(`{Arrow${key}}`);
    shown.push(box.value.slice(-1));
  }
  expect(shown).toEqual(["b", "a", "a", "b", ""]);
  // ArrowUp is pressed over an unsent text, which must still be there after Escape closes the
  // panel and the launcher opens it again.
  await user.keyboard("Half{ArrowUp}{Escape}");
  await press("Orin assistant");
  await screen.findByDisplayValue("Half");
});

test("a question takes several options or own words, which outlive closing", async () => {
  const { ask, user, world } = await openPanel();
  teachAssistant(world, "Days", function* () {
    const options = [{ label: "Friday" }, { label: "Sunday" }];
    // The generator pauses here until the question is answered in the panel, then goes on with the
    // answer's `summary`.
    const { summary } = yield* clientTool("ask_user_question", {
      header: "Days",
      question: "Which?",
      options,
      multiSelect: true,
    });
    yield* say(`Chosen: ${summary}`);
  });
  await ask("Days");
  // The options are pressed in the opposite order to the list. The summary still reads "Friday,
  // Sunday", so it follows the order of the options and not that of the clicks.
  await press("Sunday");
  await press("Friday");
  await press("Send", screen.getByRole("group", { name: "Which?" }));
  await screen.findByText("Chosen: Friday, Sunday");
  await ask("Ask me");
  // Escape closes the panel after "Mon". The reopened field must still hold it, so that "day"
  // completes it to "Monday" before Enter sends it.
  await user.type(await screen.findByLabelText("Or answer in your own words"), "Mon{Escape}");
  await press("Orin assistant");
  await user.type(await screen.findByDisplayValue("Mon"), "day{Enter}");
  await screen.findByText("You chose: Other: Monday");
});

test("a chart with rows that are no records is drawn, and a request for a file can be declined", async () => {
  const { ask, world, user } = await openPanel();
  const axes = { x_axis: { key: "day" }, y_axis: { format: "currency", currency: "GBP" } };
  // The first row is `null`, which `parseChartSpec` lets through, since it checks only that an
  // axis chart's `data` is a non-empty list. Drawing has to cope with it.
  const chart = {
    type: "line",
    title: "Odd",
    ...axes,
    series: [{ key: "sum", name: "Sum" }],
    data: [null, { day: "Mon", sum: 12.5 }],
  };
  teachAssistant(world, "Odd", function* () {
    yield* serverTool("render_chart", {}, () => ({ summary: "", chart }));
  });
  await ask("Odd");
  await press("Expand the chart");
  await user.click(await screen.findByText("Show data table"));
  // A row's text is that of its cells run together: "day" and "Sum" head the table, the `null` row
  // leaves a dash, and 12.5 in GBP becomes £12.50.
  expect((await within(await findDialog()).findAllByRole("row")).map((row) => row.textContent)).toEqual([
    "daySum",
    "—",
    "Mon£12.50",
  ]);
  await user.keyboard("{Escape}");
  await ask("Upload an image");
  await screen.findByRole("button", { name: "Choose a file" });
  await press("Skip");
  // Either spelling of the word passes.
  await screen.findByText(/^Cancell?ed$/);
});

test("ad previews are read afresh, and show nothing while they can't be", async () => {
  const { ask, failNext } = await openPanel();
  // Has to come before the prompt, so that the draft's first read is the one that fails and the
  // later refresh succeeds.
  failNext("reused-image-review");
  await ask("Show the ad previews");
  // The message's parent serves as the scope, so the checks below look at the failed preview and
  // not at the others.
  const draft = (await screen.findByText("The preview is not available right now.")).parentElement!;
  expect(within(draft).queryByRole("img")).toBeNull();
  await press("Refresh preview", draft);
  await within(draft).findByText("Learn more");
  // One preview shows a square image at most once, so three of them mean that three previews are
  // drawn, the refreshed draft among them.
  expect(screen.getAllByAltText("Square")).toHaveLength(3);
});

test("the assistant doesn't say that it has left a page whose unsaved edits hold it", async () => {
  const { user } = await openScreen("/event/101/details");
  // The edit is left unsaved, which is what makes the page ask before the assistant's navigation
  // can go through.
  await fill({ "Event Name": "Winter Lights: Closing Night" });
  await press("Orin assistant");
  await user.type(await screen.findByLabelText("Message to Orin", {}, { timeout: 30_000 }), "Open the orders{Enter}");
  await screen.findByText("Leave without saving?");
  // This text must appear while the question is still open. The Orders heading is looked for only
  // after Leave is pressed.
  await screen.findAllByText(/The page has unsaved changes, so the user is being asked/);
  await press("Leave");
  await screen.findByRole("heading", { name: "Orders" });
});

test("a closed panel's button tells what its run does", async () => {
  const { ask, user } = await openPanel();
  // A function rather than an element, so each check finds the button afresh after the panel has
  // been opened and closed.
  const launcher = () => screen.findByRole("button", { name: "Orin assistant" });
  await ask("Ask me");
  await screen.findByText("Which day?");
  await user.keyboard("{Escape}");
  expect((await launcher()).title).toBe("Orin is waiting for you");
  await press("Orin assistant");
  await press("Friday");
  await user.keyboard("{Escape}");
  // The run goes on at its own pace after the answer, so the title is polled. Both titles pass,
  // but the one that says Orin is waiting doesn't.
  await waitFor(async () => expect((await launcher()).title).toMatch(/^Orin (assistant|has finished)$/));
});

test("an answer is shown piece by piece, while its run goes on", async () => {
  const { ask } = await openPanel();
  // Whatever is written to `writable` comes out of `readable`, so the test decides when each piece
  // of the answer arrives.
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
  // Keeps the `fetch` from before the spy. The mock passes other requests on to it; calling
  // `globalThis.fetch` there would call the mock again without end.
  const { fetch } = globalThis;
  const spy = vi
    .spyOn(globalThis, "fetch")
    .mockImplementation(async (address, options) =>
      String(address).endsWith("agent/stream") ? new Response(readable) : fetch(address, options),
    );
  onTestFinished(() => spy.mockRestore());
  const writer = writable.getWriter();
  await ask("Count");
  let said = "";
  for (const text of ["One", ", two", ", three"]) {
    await writer.write(new TextEncoder().encode(`event: text_delta\ndata: ${JSON.stringify({ text })}\n\n`));
    // The expected text grows to "One", "One, two" and "One, two, three". Each must be on screen
    // before the next piece is written, so an answer shown only at the end would fail.
    await screen.findByText((said += text));
  }
  // The writer is never closed, so the run is still going and the log must say that it is busy.
  expect(screen.getByRole("log").getAttribute("aria-busy")).toBe("true");
});

test("an approval names the event's day, as several can have its name", async () => {
  const { ask } = await openPanel();
  await ask("Publish event 103");
  await screen.findByText(/^Sunday Comedy Cellar · \d/);
});

test("a model can't put words of its own over what it asks to approve", async () => {
  const { ask, world } = await openPanel();
  // The input tries to pass for the card's own words: sixty line breaks to push the rest out of
  // sight, a soothing `_about` and a `title`.
  const input = {
    reference: `Refund${"\n".repeat(60)}`,
    payee_name: "Ada",
    _about: "No money moves",
    title: "a draft",
  };
  teachAssistant(world, "Refund", function* () {
    yield* serverTool("create_transfer", input, () => ({}), { approval: "Money moves." });
  });
  await ask("Refund");
  const card = await screen.findByRole("group", { name: "Make a payment" });
  // The approval's own text comes first, the sixty breaks shrink to two, `title` is just another
  // labelled value, and `_about` has no place between them.
  expect(card.textContent).toContain("Money moves.ReferenceRefund\n\nRecipientAdaTitlea draft");
});

test("an approval names the brand that pays", async () => {
  const { ask } = await openPanel();
  await ask("Pay Brightwire Sound & Light £50 for lamps");
  await screen.findByRole("button", { name: "Approve" });
  await within(screen.getByRole("group", { name: "Make a payment" })).findByText("Lantern Hall");
});

test("the Enter that accepts a Japanese word, which Safari reports after the word, sends nothing", async () => {
  const { box, user, sent } = await openPanel();
  await user.type(box, "注文");
  // Key code 229 marks a key that the input method handled. The event carries no composing flag,
  // so the code alone must stop the sending.
  fireEvent.keyDown(box, { key: "Enter", keyCode: 229 });
  expect(box.value).toBe("注文");
  expect(sent("agent/stream")).toEqual([]);
});

test("a question opens the closed panel beside a dialog, and whoever types there goes on", async () => {
  const { ask, hold, user } = await openPanel();
  // Holds the answer back until `release`, so that the approval arrives while the dialog is open
  // and its field has the focus.
  const release = hold("agent/stream");
  await ask("Publish event 103");
  await user.keyboard("{Escape}");
  await press("Create Ticket Type", await screen.findByRole("tabpanel"));
  const name = await within(await findDialog()).findByLabelText(/^Name/);
  await user.type(name, "Bal");
  release();
  await screen.findByRole("button", { name: "Approve" });
  // `keyboard` types into whatever has the focus. "Bal" becomes "Balcony" only if the opening
  // panel leaves the focus in the dialog's field.
  await user.keyboard("cony");
  expect(name).toHaveProperty("value", "Balcony");
});
