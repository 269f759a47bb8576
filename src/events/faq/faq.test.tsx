/*
 * Drives the FAQ screen of event 101 against a local API, whose data the tests can change behind
 * the screen's back to play a colleague. failNext makes the next matching request fail, and sent
 * lists the requests that went out. Together they check what the user sees as well as what reaches
 * the server, above all when saves fail or two people edit at once.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { faqQuestions } from "../../../local-api/events/faqs.ts";

const CLOAKROOM = "Public: Is there a cloakroom?";

/**
 * Sections start shut, so the questions' switches can be found only after this click. The pattern
 * matches just the start, because the button's name goes on with the question count.
 */
async function openSection() {
  const opened = await openScreen("/event/101/faq");
  await opened.user.click(await screen.findByRole("button", { name: /^On the night/ }));
  return opened;
}

// The first name is refused although it differs from "On the night" in case and outer spaces, so
// the comparison ignores both.
test("a new section opens for its questions; a failed question keeps its text and isn't called created", async () => {
  const { failNext, sent } = await openScreen("/event/101/faq");
  await screen.findByText("On the night");
  await press("Create Section");
  await fill({ "Name of Section": " on the night " });
  await press("Create Section", await findDialog());
  await screen.findByText(/A section with the name "on the night" already exists/);
  await fill({ "Name of Section": "Tickets" });
  await press("Create Section", await findDialog());
  await screen.findByText("No Questions Yet");

  await press("Add Question");
  const dialog = await screen.findByRole("dialog", { name: "Create Question" });
  await fill({ Question: " Can I resell? ", Answer: "Yes" }, dialog);
  // Armed just before the first press, so the same dialog fails once and then succeeds with the
  // text it kept.
  failNext("POST /api/faq/question");
  await press("Create Question", dialog);
  await within(dialog).findByRole("alert");
  expect(screen.queryByText("Question created successfully")).toBeNull();
  await press("Create Question", dialog);
  await screen.findByText("Question created successfully");
  await within(await screen.findByRole("dialog", { name: "Questions: Tickets" })).findByText("Can I resell?");
  // The failed try may be listed too, so the last request is the one to look at. It also shows
  // that the title was trimmed.
  expect(sent("POST /api/faq/question").at(-1)).toMatchObject({
    data: { attributes: { title: "Can I resell?", content: "Yes", isPublic: true } },
  });
});

// The new question is written after the confirmation has opened, so the user agreed to delete a
// section that looked different. The deletion has to stop before any DELETE goes out.
test("a section isn't deleted with a question that a colleague has written in it unseen", async () => {
  const { user, world, sent } = await openScreen("/event/101/faq");
  await press("More actions: Getting there");
  await user.click(await screen.findByRole("menuitem", { name: "Delete Section" }));
  const [known] = faqQuestions(world).all(({ sectionId }) => sectionId === "1");
  faqQuestions(world).create({ ...known!, title: "Where do coaches stop?" });
  await press("Delete Section", await findDialog());
  await screen.findByText(/^This has changed since/);
  expect(sent("DELETE")).toEqual([]);
});

test("quick toggles end in one update, with the last state and the server's texts", async () => {
  const { world, sent } = await openSection();
  // Changed on the server only, while the screen still shows the old answer. The update must carry
  // the new text, which proves that it merges into a fresh reading.
  faqQuestions(world).change("21", { content: "A colleague's answer" });
  // The switch starts on, so three clicks end at off. They fire without a pause, before any queued
  // turn can run; the first two turns then find that they aren't the latest and send nothing.
  for (let count = 0; count < 3; count++) fireEvent.click(screen.getByLabelText(CLOAKROOM));
  await screen.findByText("A colleague's answer");
  expect(sent("PATCH /api/faq/question/21")).toEqual([
    {
      data: {
        type: "question",
        attributes: {
          title: "Is there a cloakroom?",
          content: "A colleague's answer",
          isPublic: false,
          sortOrder: expect.any(Number),
        },
      },
    },
  ]);
});

// Both requests belong to one toggle: the sections are read first and the question is patched
// after. A failure of either must end the same way.
test.each(["PATCH /api/faq/question", "GET /api/events/101/relationships/faqs"])(
  "a toggle goes back when %s fails",
  async (request) => {
    const { failNext } = await openSection();
    failNext(request);
    const toggle = screen.getByLabelText<HTMLInputElement>(CLOAKROOM);
    fireEvent.click(toggle);
    // Off at once, before any answer; it returns to on when the failed write is over and the wish
    // is cleared.
    expect(toggle.checked).toBe(false);
    await waitFor(() => expect(toggle.checked).toBe(true));
  },
);

test("an answer isn't put under the question that a colleague has made of it unasked", async () => {
  const { user, world } = await openSection();
  await user.click(await screen.findByText("Is there a cloakroom?"));
  const dialog = await findDialog();
  await fill({ Answer: "Beside the bar." }, dialog);
  // The title changes while the dialog is open, so the user's answer was meant for the old
  // question.
  faqQuestions(world).change("21", { title: "Can I park here?" });
  await press("Update", dialog);
  await press("Keep my changes", dialog);
  // Keeping one's own changes restores the title along with the answer, so the two still belong
  // together.
  const own = { title: "Is there a cloakroom?", content: "Beside the bar." };
  await waitFor(() => expect(faqQuestions(world).find("21")).toMatchObject(own));
});
