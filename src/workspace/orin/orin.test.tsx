/*
 * Checks the planning of skill overrides on its own, then the Orin settings and the email look
 * through the whole screen. The screen tests open a dialog from the setup menu, act as a user
 * would, and look at what is shown, what was sent or what the server holds. Where a second person
 * matters, they sign in to the same world as the screen, so both work on the same data.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen, press, type ScreenOptions } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { planOverride } from "./skill-overrides";

/**
 * An override that keeps the skill on and has instructions, against one that just turns it off.
 * Between them they cover both modes, with and without instructions.
 */
const EXTENDED = { id: "7", inheritanceMode: "extend", hasInstructions: true };
const OFF = { id: "7", inheritanceMode: "disable", hasInstructions: false };

// Each case gives the name, the current override, the wanted change and the expected steps. An
// override that would extend without instructions says nothing, so it is deleted or never created.
test.each([
  ["turned off", null, { mode: "disable" }, [{ kind: "create", mode: "disable" }]],
  [
    "turned off, keeping its instructions",
    EXTENDED,
    { mode: "disable" },
    [{ kind: "update", id: "7", mode: "disable" }],
  ],
  ["turned on again", OFF, { mode: "extend" }, [{ kind: "delete", id: "7" }]],
  ["as it is", EXTENDED, { mode: "extend" }, []],
  ["without its instructions", EXTENDED, { mode: "extend", content: "" }, [{ kind: "delete", id: "7" }]],
  ["never instructed", null, { mode: "extend", content: "" }, []],
] as const)("a skill that is to be %s", (_, current, next, steps) => {
  // toEqual passes over undefined properties, so a step with an undefined content matches one that
  // doesn't list it.
  expect(planOverride(current, next)).toEqual(steps);
});

/**
 * Opens a dialog by the name of its entry in the setup menu, and returns it with what openScreen
 * gives.
 */
async function openFromSetup(entry: string, options?: ScreenOptions) {
  const opened = await openScreen("/event/101/management/tasks", options);
  await press("Set up");
  await opened.user.click(await screen.findByRole("menuitem", { name: entry }));
  return { ...opened, dialog: await screen.findByRole("dialog") };
}

test("an owner turns a skill off for one event, and instructs another", async () => {
  const { dialog, sent } = await openFromSetup("Orin’s skills");
  // Buttons have the same label in each row, so presses are limited to the list item around the
  // skill's name.
  const rowOf = async (name: string) => (await within(dialog).findByText(name)).closest("li")!;
  await press("Turn off for this event", await rowOf("Chase late tasks"));
  await screen.findByText('"Chase late tasks" is off for this event.');
  await within(await rowOf("Chase late tasks")).findByRole("button", { name: "Turn back on" });

  const documents = await rowOf("Read documents");
  await press("Add instructions", documents);
  await within(documents).findByDisplayValue("Amounts without a currency are in pounds.");
  // The spaces around the sentence are there to show that they are trimmed before sending.
  await fill({ "Extra instructions for this event": " Dates are day first. " }, documents);
  await press("Save", documents);
  await within(documents).findByText("Changed for this event");
  expect(sent("POST /api/brand/10/event/101/skills").at(-1)).toMatchObject({ content: "Dates are day first." });
  // Saving closed the editor. Opening it again mounts a new one, which has to start from what was
  // just stored.
  await press("Add instructions", documents);
  await within(documents).findByDisplayValue("Dates are day first.");

  const contracts = await rowOf("Check contracts");
  await press("Add instructions", contracts);
  await fill({ "Extra instructions for this event": "Mark everything" }, contracts);
  await press("Save", contracts);
  // The refusal has to appear inside the row itself, where the instructions were being written.
  await within(contracts).findByText("Only Kestrune staff can change Orin's instructions.");
});

test("whoever instructs Orin is asked before a colleague's instructions go, and what they turned off stays off", async () => {
  const { dialog, world } = await openFromSetup("Orin’s skills");
  const documents = (await within(dialog).findByText("Read documents")).closest("li")!;
  await press("Add instructions", documents);
  await fill({ "Extra instructions for this event": "Dates are day first." }, documents);
  const SKILLS = "brand/10/event/101/skills";
  // The colleague writes while the editor is already open, so its starting text is out of date by
  // the time of the save.
  const colleague = signIn(USERS.admin, world);
  const theirs = { slug: "read_documents", inheritance_mode: "disable", content: "Never read contracts." };
  const { data } = await colleague.post(SKILLS, theirs);
  await press("Save", documents);
  // Saving first asks, because the stored text is no longer the one the form started from.
  await press("Keep my changes", documents);
  await within(documents).findByRole("button", { name: "Turn back on" });
  // The editor sends content without a mode, so planOverride takes "disable" from the colleague's
  // override. Their text is replaced, but the skill stays off.
  expect((await colleague.get(`${SKILLS}/${data.id}`)).data).toMatchObject({
    content: "Dates are day first.",
    inheritance_mode: "disable",
  });
});

test("a producer can't change Orin's settings, and the server refuses too", async () => {
  const { dialog, world } = await openFromSetup("Orin’s skills", { as: USERS.producer });
  await within(dialog).findByText(/^Only brand owners and admins can change Orin's settings/);
  await within(dialog).findByText("Chase late tasks");
  // Checked after the skill's name has appeared, as a missing button would prove nothing while the
  // list is loading.
  expect(within(dialog).queryByRole("button", { name: "Turn off for this event" })).toBeNull();
  // Goes round the screen to show that the refusal doesn't depend on hidden buttons.
  const producer = signIn(USERS.producer, world);
  const change = { slug: "chase_late_tasks", inheritance_mode: "disable" };
  expect(await producer.post("brand/10/event/101/skills", change)).toMatchObject({ status: 403 });
  expect(await producer.patch("brand/10/event/101/tools/send_email", { enabled: false })).toMatchObject({
    status: 403,
  });
});

test("the email look shows each change at once, and keeps it until it is saved or given up", async () => {
  const { dialog, user } = await openFromSetup("Email look");
  await fill({ "Closing words": "See you at the doors" }, dialog);
  const frame = await within(dialog).findByTitle("The email");
  expect(frame.getAttribute("sandbox")).toBe("");
  // Has to be waited for, as the new rendering comes after the typing pause and a request.
  await waitFor(() => expect(frame.getAttribute("srcdoc")).toContain("See you at the doors"));

  // With unsaved words, Escape brings up a question instead of closing the dialog.
  await user.keyboard("{Escape}");
  await press("Keep editing");
  // Works as an assertion without expect, since getBy throws when nothing is found.
  within(dialog).getByDisplayValue("See you at the doors");
  await press("Save", dialog);
  await screen.findByText("The emails have their new look");
  // After the save nothing is unsaved, so the same key now closes the dialog without a question.
  await user.keyboard("{Escape}");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});
