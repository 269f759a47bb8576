/*
 * Checks what an event's card and its menus offer for a given role and event state, and how a
 * copy's dates are proposed and moved. The tables run the real builders on a test event and
 * compare labels or item keys, the order included. The button tests read real texts, which must be
 * loaded before any of them runs. The last test needs no texts, as the date helpers are plain
 * functions.
 */
import type { TFunction } from "i18next";
import { beforeAll, expect, test } from "vitest";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { loadTexts } from "@/test/texts";
import { testEvent } from "@/test/events";
import { buildEventCardButtons } from "./card-buttons";
import { buildEventCardMenuItems, buildQuickMenuItems, type MenuInputs } from "./card-menu";
import { datesWithStart, duplicateProblems, proposedCopy } from "./duplicate";

let t: TFunction<"events">;
// The void matters: the translation function is itself a function, and Vitest would take one
// returned from this hook for a cleanup to run afterwards.
beforeAll(async () => void (t = (await loadTexts(["events"])).getFixedT(null, "events")));

// After the role and the staff flag come the path, the primary label and the secondary label,
// gathered into one array by the rest parameter. Undefined stands for a card without a second
// button. The last row shows the staff flag outweighing the role: a promoter then gets what an
// owner gets.
test.each([
  ["owner", false, "/performance", "Manage", "Edit"],
  ["stats", false, "/performance", "Manage", undefined],
  ["curator", false, "/invitations", "Manage", undefined],
  ["support", false, "/orders", "Manage", undefined],
  ["agent", false, "", "Manage", undefined],
  ["promoter", false, "/checkin", "Copy Link", "Download QR"],
  ["staff", false, "/checkin", "Download and log in to the Scanrook app", undefined],
  ["staff of the workspace", false, "/management", "Manage", "Download and log in to the Scanrook app"],
  ["promoter", true, "/performance", "Manage", "Edit"],
])("the card of a %s (platform staff: %s) leads to %s", (permission, isKsSupportOrDev, ...expected) => {
  // Only the first word of the row's name is passed as the permission, so "staff of the workspace"
  // is tested as "staff" with the workspace flag set.
  const card = buildEventCardButtons({
    event: testEvent("7"),
    permission: permission.split(" ")[0],
    isSupport: permission === "support",
    isKsSupportOrDev,
    worksInWorkspace: permission === "staff of the workspace",
    t,
  });
  expect([card.redirectPath, card.primaryButton.label, card.secondaryButton?.label]).toEqual(expected);
});

// A promoter's two buttons already copy the link and fetch the QR code, so those standard entries
// drop out. An owner's buttons do neither, and all five entries stay.
test.each([
  ["promoter", "quick-primary quick-secondary view"],
  ["owner", "quick-primary quick-secondary view copy-link download-qr"],
])("the one menu of a %s offers the link and its QR code once", (permission, expected) => {
  const buttons = buildEventCardButtons({
    event: testEvent("7"),
    permission,
    isSupport: false,
    isKsSupportOrDev: false,
    worksInWorkspace: false,
    t,
  });
  const standard = ["view", "copy-link", "download-qr"].map((key) => ({ key, label: key }));
  expect(
    buildQuickMenuItems(buttons, standard, t, nothing)
      .map(({ key }) => key)
      .join(" "),
  ).toBe(expected);
});

/**
 * Declared below a test that uses it, which works because test bodies run only after the whole
 * module has been evaluated.
 */
const nothing = () => {};
const unpublished = { status: "unpublished", previewKey: "k" };

// Each row changes only what it is about: the second column overrides fields of the test event,
// the third overrides the menu inputs given below.
test.each<[string, Partial<EventListItem>, Partial<MenuInputs>, string]>([
  ["a published event", {}, {}, "view duplicate unpublish delete"],
  ["an unpublished one", unpublished, {}, "preview publish duplicate delete"],
  ["a draft", { ...unpublished, flagDraft: true }, {}, "preview (publish) duplicate delete"],
  [
    "a scheduled draft",
    { status: "scheduled", flagDraft: true, scheduledAt: "2098-01-01" },
    {},
    "publish duplicate delete",
  ],
  ["a cancelled one", { ...unpublished, status: "cancelled" }, {}, "preview duplicate delete"],
  ["one that is changing", {}, { loading: true }, "view (duplicate) (unpublish) delete"],
  ["somebody else's", unpublished, { isAdminOrOwner: false, isBrandOwnerAdmin: false }, "delete"],
  ["a PLX event", { isPlxEvent: true }, { isKsSupport: true }, "view unpublish delete"],
  ["an organiser's on Velmora", {}, { isVlDomain: true }, "view unpublish delete"],
  ["support's on Velmora", {}, { isVlDomain: true, isKsSupport: true }, "view duplicate unpublish delete"],
  [
    "one with a promoter link",
    { self: { id: "1", referral_link: "https://x.example" } },
    { enableEventDuplicate: false },
    "view copy-link download-qr unpublish delete",
  ],
])("the menu of %s, disabled entries in brackets", (_, event, inputs, expected) => {
  // The defaults describe an owner who may do everything to an event that isn't changing; the
  // row's inputs are spread last so that they win.
  const items = buildEventCardMenuItems({
    event: testEvent("7", event),
    isAdminOrOwner: true,
    isBrandOwnerAdmin: true,
    enableEventDuplicate: true,
    isKsSupport: false,
    isKsSupportAdminOrClientAdmin: false,
    isVlDomain: false,
    loading: false,
    onOpenPublishModal: nothing,
    onOpenScheduleModal: nothing,
    onUnpublish: nothing,
    onDuplicate: nothing,
    onDelete: nothing,
    t,
    ...inputs,
  });
  expect(items.map(({ key, disabled }) => (disabled ? `(${key})` : key)).join(" ")).toBe(expected);
});

test("the copy of a past event is proposed for the next such weekday, and keeps its length when it is moved", () => {
  const source = { displayName: "Quiz", startDate: "2030-01-04 20:00:00", endDate: "2030-01-05 01:00:00" };
  // From Friday 4 January, 20:00, to noon on 5 March is a little over 8.5 weeks, rounded up to 9.
  // Both dates move by 63 days, which makes the start Friday 8 March.
  const copy = proposedCopy(source, Date.parse("2030-03-05T12:00Z"));
  expect(copy).toMatchObject({ startDate: "2030-03-08T20:00:00", endDate: "2030-03-09T01:00:00" });
  // The end wasn't marked as chosen, so it moves by as much as the start does, and the five hours
  // from 20:00 to 01:00 become 10:00 to 15:00.
  expect(datesWithStart(copy, "2030-04-01T10:00:00").endDate).toBe("2030-04-01T15:00:00");
  // An end equal to the start counts as a problem too, and the angle brackets make the name
  // invalid.
  expect(Object.keys(duplicateProblems({ ...copy, displayName: "<b>", endDate: copy.startDate }))).toEqual([
    "displayName",
    "endDate",
  ]);
});
