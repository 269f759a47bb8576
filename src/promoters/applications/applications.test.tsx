import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import {
  addManyApplications,
  applicantOf,
  applications,
  teamRoleOf,
} from "../../../local-api/promoters/applications/records.ts";
import { choiceOf } from "../../../local-api/promoters/commission/settings.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ANSWERS = { social_profiles: "javascript:alert(1)", city: "Bath", country: "UK", promotion_plan: "Posters" };
const sendForm = (path: string, values: Record<string, string>) =>
  fetch(path, { method: "POST", body: String(new URLSearchParams(values)) });

test("applications are turned on with a question of one's own, which the apply page asks", async () => {
  const { sent } = await openScreen("/event/105/team/applications");
  await press("Choose the questions first");
  const dialog = await findDialog();
  await press("Add question", dialog);
  await press("Save", dialog);
  await screen.findByText("Enter the question, or remove it.");
  await fill({ Question: " Which college? " }, dialog);
  await press("Save", dialog);
  await screen.findByText("Settings saved");
  await press("Start taking applications");
  await screen.findByText("No applications waiting");

  const saves = sent("PUT /api/events/105/promoter-application-settings");
  expect(saves).toMatchObject([
    { expected_version: 0, custom_questions: [{ label: "Which college?" }] },
    { expected_version: 1, accepting: true },
  ]);
  expect(saves[0]).not.toHaveProperty("notify_mode");
  expect(await (await fetch("/_outside/apply/105")).text()).toContain("Which college?");
});

test("an application that is gone, and one that can't be opened just now, say so", async () => {
  const { user, failNext } = await openScreen("/event/101/team/applications");
  const rows = within(await screen.findByRole("table")).getAllByRole("row");
  failNext("/promoter-applications/", { status: 404 });
  await user.click(rows[1]!);
  await screen.findByText("This application is no longer available.");
  failNext("/promoter-applications/", { status: 503, code: "audit_unavailable", times: 2 });
  await press("Try again");
  await screen.findByText(/^We could not open these applications just now/, undefined, { timeout: 5000 });
});

test("settings that somebody else saved meanwhile are a choice", async () => {
  const { world, sent } = await openScreen("/event/101/team/applications");
  await press("Application settings");
  await fill({ Intro: "Mine" }, await findDialog());
  await signIn(USERS.admin, world).put("events/101/promoter-application-settings", {
    intro: "Theirs",
    expected_version: 1,
  });
  await press("Save");
  await press(/keep mine|my changes/i);
  await screen.findByText("Settings saved");
  expect(sent("PUT /api/events/101/promoter-application-settings").at(-1)).toMatchObject({
    intro: "Mine",
    expected_version: 2,
  });
});

test("an applicant is asked for more, answers, and is approved with a structure, which can be undone", async () => {
  const world = new World();
  world.brands.change("10", { flagEnablePromoterCommission: true });
  const { user } = await openScreen("/event/101/team/applications", { world });
  await sendForm("/_outside/apply/101", { firstName: "Wren", lastName: "Ash", email: "wren@post.example", ...ANSWERS });
  const row = applications(world).all().at(-1)!;
  await user.type(await screen.findByPlaceholderText("Name or email"), "wren");
  await user.click(await screen.findByText("Wren Ash"));
  expect((await screen.findByText("javascript:alert(1)")).closest("a")).toBeNull();

  await press("Ask for more information");
  await fill({ "Your note to them (required)": "Your number?" });
  await user.click(await screen.findByRole("checkbox", { name: "Mobile number" }));
  await press("Send request");
  await screen.findByText("You asked for more information");
  const { path } = lastMessageTo(world, "wren@post.example")!.link!;
  expect((await sendForm(path, ANSWERS)).status).toBe(422);
  await sendForm(path, { ...ANSWERS, phone: "+44 (0)7700 900123" });

  // The panel still shows the version from before the answer.
  await press("Approve");
  await screen.findByText("They answered your request");
  await screen.findByText("This application changed after you opened it. Check it and decide again.");
  expect(screen.getByRole("link", { name: "+44 (0)7700 900123" }).getAttribute("href")).toBe("tel:+447700900123");

  await user.click(screen.getByRole("combobox", { name: /commission/i }));
  await user.click(await screen.findByRole("option", { name: /Street team/ }));
  await press("Approve");
  await screen.findByText(/This person is a promoter of this event/);
  const standing = () => [
    teamRoleOf(world, row),
    choiceOf(world, { scope: "event", id: "101" }, applicantOf(world, row).id).mode,
  ];
  expect(standing()).toEqual(["promoter", "structure"]);
  await press("Undo");
  await screen.findByText(/Approval undone/);
  expect(standing()).toEqual([undefined, "default"]);
});

test("an approval's commission follows the event applied for, also on the brand's page", async () => {
  const world = new World();
  world.brands.change("10", { flagEnablePromoterCommission: true });
  const { user, sent } = await openScreen("/brand/10/team/applications", { world });
  await user.click((await screen.findAllByText("The Velvet Foxes"))[0]!);
  await screen.findByText(/^Default commission:/);
  expect(sent("GET /api/promoter-commission/event/102")).not.toEqual([]);
  await user.keyboard("{Escape}");

  await user.click((await screen.findByRole("table")).querySelector("input")!);
  await press("Approve", screen.getByLabelText("Selected applications"));
  await screen.findByText("Each event's default commission");
});

test("101 ticked are refused; all that match are decided in the background, unless the list has changed", async () => {
  const world = new World();
  addManyApplications(world, "101", 93);
  const { user } = await openScreen("/event/101/team/applications?size=100", { world });
  const tickPage = async () => user.click((await screen.findByRole("table")).querySelector("input")!);
  const bar = () => screen.getByLabelText("Selected applications");
  await tickPage();
  await user.click(screen.getByLabelText(/next page/i));
  await waitFor(() => expect(screen.getByRole("table").querySelectorAll("input")).toHaveLength(2));
  await tickPage();
  await screen.findByText(/up to 100 applications at a time/);
  expect(within(bar()).getByRole("button", { name: "Approve" })).toHaveProperty("disabled", true);

  async function declineAll(total: number) {
    await press("Clear selection", bar());
    await tickPage();
    await press(`Select all ${total} that match`, bar());
    await press("Decline", bar());
    await press(`Decline ${total}`);
  }
  applications(world).remove("101");
  addManyApplications(world, "101", 95);
  await declineAll(101);
  await screen.findByText(/The list changed since you opened it/);
  await screen.findByText("Waiting for review (102)");
  await tickPage();
  await declineAll(102);
  await screen.findByText(/Declining 102 applications/);
  world.clock.advance(MINUTE);
  await screen.findByText("Declined (103)");
});

test("the team's tab strip keeps the focus from page to page", async () => {
  const { user } = await openScreen("/brand/10/team");
  await user.click(await screen.findByRole("tab", { name: /^Applications/ }));
  await waitFor(() =>
    expect(screen.getByRole("tab", { name: /^Applications/, selected: true })).toBe(document.activeElement),
  );
});
