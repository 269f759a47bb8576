/*
 * Checks recipient validation and the sorting of save failures as plain functions, then drives the
 * rendered dialog for everything that needs a user and a server. The dialog tests start from
 * startEditing, which leaves one unsaved person in an open dialog. Its otherSaves lets a second
 * user's write land between opening and saving, which is how the conflict tests get their
 * conflict.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../../local-api/seed.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { classifySalesReportSaveError, validateSalesReportRecipients } from "./report-settings";

const PATH = "events/101/sales-report-emails";
const schedule = { enabled: true, frequency: "daily", weekday: 1, revision: "0" } as const;

// Problems are keyed by the row's place in the list. In the first case both addresses trim and
// lower-case to the same text, so the later row is marked. In the last case the blank row counts
// as nobody, and since the schedule is enabled, the list as a whole is at fault.
test.each([
  [
    [
      ["", " Ann@x.example "],
      ["", "ann@X.example"],
    ],
    { "recipients.1.email": "duplicateEmail" },
  ],
  [
    [
      ["Ann", " "],
      ["", "bo@"],
    ],
    { "recipients.0.email": "missingEmail", "recipients.1.email": "invalidEmail" },
  ],
  [[["a".repeat(101), "ann@x.example"]], { "recipients.0.name": "nameTooLong" }],
  [[["", ""]], { recipients: "noRecipients" }],
])("the people %j have the problems %j", (people, problems) => {
  const recipients = people.map(([name = "", email = ""]) => ({ name, email, locale: "de", includeRevenue: false }));
  expect(validateSalesReportRecipients({ ...schedule, recipients })).toEqual(problems);
});

// The columns are status, body, Retry-After header and expected problem. A 503 counts as busy only
// with its code, and a 409 without the server's copy still counts as changed, with nothing to
// compare.
test.each([
  [503, { code: "settings_busy", retry_after: 30 }, "7", { kind: "busy", retryAfterSeconds: 30 }],
  [503, { code: "settings_busy", retry_after: 0 }, "7", { kind: "busy", retryAfterSeconds: 7 }],
  [503, { code: "settings_busy" }, "", { kind: "busy", retryAfterSeconds: 10 }],
  [503, {}, "7", { kind: "failed" }],
  [409, {}, "", { kind: "changed", current: null }],
  [403, { code: "sales_analytics_unavailable" }, "", { kind: "unavailable" }],
])("a save refused with %i %j and the header %j is %j", (status, data, wait, problem) => {
  const response = { status, data, headers: new Headers({ "Retry-After": wait }) };
  expect(classifySalesReportSaveError({ response })).toEqual(problem);
});

/**
 * Ann exists only in the dialog when this returns. Calling otherSaves afterwards stores a weekly
 * Friday schedule with one other recipient, while the dialog keeps the settings it opened with.
 */
async function startEditing() {
  const opened = await openScreen("/event/101/performance");
  await press("Report emails");
  const dialog = await findDialog();
  await press("Add person", dialog);
  await fill({ Email: "ann@x.example" }, dialog);
  async function otherSaves() {
    const recipients = [{ email: "bo@x.example", name: "", locale: "de", include_revenue: true }];
    await signIn(USERS.admin, opened.world).put(PATH, { ...schedule, frequency: "weekly", weekday: 5, recipients });
  }
  return { ...opened, dialog, otherSaves };
}

test("a duplicate address is refused; who saves second sees what changed, and may add their own", async () => {
  const { user, dialog, sent, otherSaves } = await startEditing();
  await press("Add person", dialog);
  await user.type(within(dialog).getAllByLabelText("Email")[1]!, "ANN@x.example");
  await press("Save", dialog);
  await screen.findByText("This address is on the list already.");
  // Validation stops the save before any request leaves.
  expect(sent(`PUT /api/${PATH}`)).toEqual([]);
  await press("Remove ANN@x.example", dialog);

  await otherSaves();
  await press("Save", dialog);
  const notice = (await screen.findByText(/^Tobias Okafor changed these settings/)).parentElement!;
  expect(
    within(notice)
      .getAllByRole("listitem")
      .map((line) => line.textContent),
  ).toEqual([
    "The emails were switched on",
    "The report now goes out every Friday instead of every day",
    "bo@x.example was added",
  ]);
  // Ann was added here and bo by the other user, so the merged list has two people. The schedule
  // was not edited here, so the other user's Friday stands.
  await press(/keep/i, dialog);
  await screen.findByText("Sent every Friday to 2 people");
});

test("after loading the other person's version, a save builds on it", async () => {
  const { dialog, otherSaves } = await startEditing();
  await otherSaves();
  await press("Save", dialog);
  await press(/load/i, dialog);
  await screen.findByDisplayValue("bo@x.example");
  // Loading drops the unsaved row, so the one Name field left belongs to bo and the saved count is
  // 1.
  await fill({ Name: "Bo" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Report emails are on");
  await screen.findByText("Sent every Friday to 1 person");
});

test.each([
  [{ status: 409 }, /Close this dialog and open it again/],
  [{ status: 503, code: "settings_busy" }, /save again in 10 seconds/],
] as const)("%j holds saving back and keeps the input", async (failure, words) => {
  const { dialog, failNext } = await startEditing();
  failNext(`PUT /api/${PATH}`, failure);
  await press("Save", dialog);
  await screen.findByText(words);
  // Either way of disabling counts, the native attribute or aria-disabled.
  expect(within(dialog).getByRole("button", { name: "Save" }).matches(":disabled, [aria-disabled=true]")).toBe(true);
  screen.getByDisplayValue("ann@x.example");
});
