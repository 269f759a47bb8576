/*
 * Drives the approvals screens against the local API and checks both what the user sees and what
 * its World holds afterwards. Tests that need records prepared change a World first and hand it to
 * openScreen; the others use the one that openScreen returns. Changing the World while a screen is
 * open plays the part of somebody else who acts in the meantime. Ids such as "1", "3" and "5"
 * belong to seeded requests and rules, so these tests depend on the seed.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { passTypes } from "../../../local-api/people/passes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { approvals, askForApproval } from "../../../local-api/workspace/approvals.ts";
import { approvalRules } from "../../../local-api/workspace/approval-rules.ts";
import { tilesOf } from "../../../local-api/workspace/tiles.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const APPROVALS = "/event/101/management/approvals";
/**
 * Waits until the row turns up. Where a row must be missing, the tests use queryByRole instead,
 * which gives null rather than throwing.
 */
const requestOf = (name: string) => screen.findByRole("listitem", { name: `Pass for ${name}` });
/**
 * Asks directly at the local API, without a screen. `about` carries the organisation, the pass
 * group and the pass type, which are things that rules have conditions for. The result can be
 * empty, so callers use `!` or `?.`.
 */
const askForPressPass = (world: World) =>
  askForApproval(world, "101", {
    subject_kind: "pass",
    subject_id: 21,
    subject: { name: "Laila Prosser", detail: "Press pass · Severn Gazette" },
    requested_by: "Laila Prosser",
    about: { organisation_id: 1, pass_group_id: 1, credential_id: 1014 },
  });

test("what waits for the user is approved at once, and declined only with a reason", async () => {
  const { world } = await openScreen(APPROVALS);
  await press("Approve", await requestOf("Duncan Rhee"));
  // The message has to be awaited before the World is read, as the write is still under way right
  // after the press.
  await screen.findByText(/^Approved. Once everybody who was asked has approved, issue the pass under/);
  expect(approvals(world).find("5")?.status).toBe("approved");
  expect(tilesOf(world, "101").passes?.needs_attention).toBe(1);

  await press("Decline", await requestOf("Ines Falk"));
  const dialog = await findDialog();
  // Spaces alone count as no reason: the dialog shows its error, and request 6 stays pending.
  await fill({ "Why are you declining?": "  " }, dialog);
  await press("Decline 1 request", dialog);
  await within(dialog).findByText("Enter a reason.");
  expect(approvals(world).find("6")?.status).toBe("pending");
  // The spaces around this reason are gone from the stored one that is checked at the end.
  await fill({ "Why are you declining?": " She has a crew pass. " }, dialog);
  await press("Decline 1 request", dialog);
  await waitFor(() => expect(screen.queryByRole("listitem", { name: "Pass for Ines Falk" })).toBeNull());
  expect(approvals(world).find("6")?.decisions).toMatchObject([{ reason: "She has a crew pass." }]);
});

test("an urgent request also waits for whoever may decide in somebody's place, after their own", async () => {
  const world = new World();
  const now = world.now().toISOString();
  // Puts all requests on the same footing, asked just now and with no time by which they are
  // needed. This must happen before the screen opens on this World.
  for (const each of approvals(world).all())
    Object.assign(each, { requested_at: now, step_started_at: now, needed_by: null });
  // Being needed right now is all that sets Ada's request apart from Mei's, which therefore
  // doesn't show up below.
  Object.assign(approvals(world).find("1")!, { needed_by: now });
  await openScreen(APPROVALS, { world });
  const ada = await requestOf("Ada Kowalczyk");
  within(ada).getByRole("button", { name: "Decide for them" });
  expect(screen.queryByRole("listitem", { name: "Pass for Mei Tanaka" })).toBeNull();
  // Ada's row comes last in its list, after the requests that ask the user personally.
  expect(ada.parentElement!.lastElementChild).toBe(ada);
});

test("of several requests, those that somebody else has decided meanwhile are named as left out", async () => {
  const { world, user, failNext } = await openScreen(`${APPROVALS}?view=all`);
  for (const name of ["Ada Kowalczyk", "Mei Tanaka", "Duncan Rhee"])
    await user.click(await screen.findByRole("checkbox", { name: `Select ${name}` }));
  await press("Decide for them", screen.getByRole("region", { name: "All requests" }));
  const dialog = await findDialog();
  within(dialog).getByText("Decide 3 requests for someone else?");
  // Withdrawn while the dialog is open. The selection doesn't know of it, so the button goes on
  // counting three requests.
  approvals(world).change("3", { status: "withdrawn" });
  await fill({ "Why are you deciding for them?": "The press office is closed" }, dialog);
  // The write takes effect, but its answer is lost. The dialog can then only say that the decision
  // may have been saved.
  failNext("/decisions", { status: 0, isCarriedOut: true });
  await press("Approve 3 requests for them", dialog);
  await within(dialog).findByText(/may have been saved/);
  // Sends the same decision a second time. What the first attempt did must not count again, and
  // only the withdrawn request may be named as left out.
  await press("Approve 3 requests for them", dialog);
  await screen.findByText("1 request wasn't decided. This was already decided.");
  // toMatchObject also compares the length of arrays, so exactly one decision is allowed here. A
  // repeat that counted twice would show as a second entry.
  expect(approvals(world).find("1")).toMatchObject({
    step: 2,
    decisions: [{ instead_of: ["Nora Vance"], reason: "The press office is closed" }],
  });
});

test("of several requests, none is called approved where the server doesn't say which were", async () => {
  // Writes are carried out but answered without content, so the screen can't learn what became of
  // each request.
  const { world, user } = await openScreen(`${APPROVALS}?view=all`, { answersWritesEmpty: true });
  for (const name of ["Ada Kowalczyk", "Mei Tanaka"])
    await user.click(await screen.findByRole("checkbox", { name: `Select ${name}` }));
  await press("Decide for them", screen.getByRole("region", { name: "All requests" }));
  const dialog = await findDialog();
  approvals(world).change("3", { status: "withdrawn" });
  await fill({ "Why are you deciding for them?": "The press office is closed" }, dialog);
  await press("Approve 2 requests for them", dialog);
  // There is no message to wait for here, so the closing of the dialog shows that the write is
  // through.
  await waitFor(() => expect(dialog.isConnected).toBe(false));
  expect(approvals(world).find("1")).toMatchObject({ step: 2 });
  // One of the two was withdrawn, so a message calling them approved would be wrong for it.
  expect(screen.queryByText(/^Approved/)).toBeNull();
});

test("a press pass waits for two people in turn: one decides by link, and a third in place of the other", async () => {
  const world = new World();
  // Has to come before the message is read, since asking is what sends it. The returned request is
  // the World's own record, so its status can be read again at the end.
  const asked = askForPressPass(world)!;
  const message = lastMessageTo(world, "nora@pressoffice.example")!;
  await openScreen(message.link!.path, { as: "visitor", world });
  await press("Approve", await screen.findByRole("article", { name: "Laila Prosser" }));
  await screen.findByText("You approved this");
  // With Nora's approval the first step is done, and the request moves on to Idris.
  expect(lastMessageTo(world, "idris@harbourguard.example")?.subject).toBe("Laila Prosser waits for you");

  // A second screen on the same World, now as the producer. The `request` parameter opens the
  // request's dialog straight away.
  await openScreen(`${APPROVALS}?request=${asked.id}`, { as: USERS.producer, world });
  await press("Decide for them", await findDialog());
  await fill({ "Why are you deciding for them?": "Idris is away" }, await findDialog());
  await press("Approve 1 request for them", await findDialog());
  await screen.findByText("Callum Reid approved it in place of Idris Bello");
  expect(asked.status).toBe("approved");
});

test("rules are added, and asked in their order", async () => {
  const { world, user, failNext } = await openScreen(`${APPROVALS}?view=rules`);
  await press("Add a rule");
  const dialog = await findDialog();
  await choose("Organisation", "Severn Gazette", dialog);
  await choose("Pass type", "Press", dialog);
  await press("Save", dialog);
  // The first attempt to save is refused, as a rule has to name at least one person. The dialog
  // keeps the conditions chosen so far, so only the person is added.
  await within(dialog).findByText("Choose at least one person.");
  await choose(/^People/, "Mara Lindqvist", dialog);
  await press("Save", dialog);
  await screen.findByText("Rule saved");

  // A function, as the rows have to be read again after each move.
  const shown = () => within(screen.getByRole("list", { name: "Rules" })).getAllByRole("listitem");
  const moveUp = async () => {
    await press(/^More actions: Organisation: Severn Gazette/);
    await user.click(await screen.findByRole("menuitem", { name: "Move up" }));
  };
  // The first move is refused. The new rule must then be back in third place, at index 2, and not
  // stay where the pending order showed it.
  failNext("PUT /api/event/101/approval-rules/order", { status: 403 });
  await moveUp();
  await screen.findByText("You don't have access to do this.");
  expect(shown()[2]?.textContent).toContain("Severn Gazette");
  await moveUp();
  await waitFor(() => expect(shown()[1]?.textContent).toContain("Severn Gazette"));
  // The new rule is only second now, so a rule before it still decides, and that one has two
  // steps.
  expect(askForPressPass(world)?.steps).toHaveLength(2);
  // The screen shows the new order before the server has it, so the World is waited for as well.
  // Places count from 0: with the new rule at 1, rule 2 is at 2.
  await waitFor(() => expect(approvalRules(world).find("2")?.place).toBe(2));
  await moveUp();
  await waitFor(() => expect(approvalRules(world).find("1")?.place).toBe(1));
  // With the new rule at the top, its one step with its one approver replaces the two steps from
  // before.
  expect(askForPressPass(world)?.steps).toMatchObject([{ approvers: [{ name: "Mara Lindqvist" }] }]);
});

test("an approver's link is stopped, and a new one sent", async () => {
  const { world } = await openScreen(`${APPROVALS}?view=rules`);
  await press("Send a new link, Idris Bello");
  await screen.findByText("A link is on its way to Idris Bello");
  expect(lastMessageTo(world, "idris@harbourguard.example")?.link?.path).toMatch(/^\/approver\//);
  await press("Stop the link, Idris Bello");
  await press("Stop the link", await findDialog());
  await screen.findByText("The link of Idris Bello no longer works");
  // Once the link is stopped there is nothing left to stop, so the button goes, too.
  expect(screen.queryByRole("button", { name: "Stop the link, Idris Bello" })).toBeNull();
});

test("whoever has left the team is marked in the rules, and the event's managers are asked in their place", async () => {
  const { world, delete: remove } = signIn(USERS.owner);
  // Takes Nora Vance off the team. This comes before the request, so that her step already lacks
  // her when it is asked.
  await remove("permissions/106");
  const { id } = askForPressPass(world)!;
  expect(lastMessageTo(world, USERS.owner.email)).toMatchObject({
    subject: "Laila Prosser waits for you",
    link: { path: `/event/101/management/approvals?request=${id}` },
  });
  await openScreen(`${APPROVALS}?view=rules`, { world });
  expect(await screen.findAllByText("No longer on the team: Nora Vance")).toHaveLength(1);
  // Waits for the panel of links first. Before it has loaded, the check that Nora has no button
  // would pass without proving anything.
  await screen.findByRole("button", { name: "Send a new link, Idris Bello" });
  expect(screen.queryByRole("button", { name: "Send a new link, Nora Vance" })).toBeNull();
});

test("a rule whose pass type was deleted says that it asks nobody, unless it names another, too", async () => {
  const { world, post, delete: remove } = signIn(USERS.owner);
  const steps = [{ label: null, approvers: [{ customer_id: 1, name: "Nora Vance" }] }];
  // The event's first two pass types: the first is deleted below, the second stays.
  const [gone, left] = passTypes(world).all(({ eventId }) => eventId === "101");
  const idOf = (type: typeof gone) => type!.credential_id;
  // Both rules are made while the type still exists. This one names nothing else, while the next
  // also names the type that stays.
  await post("event/101/approval-rules", { credential_ids: [idOf(gone)], steps });
  await post("event/101/approval-rules", { credential_ids: [idOf(gone), idOf(left)], steps });
  await remove(`event/101/pass-types/${gone!.id}`);
  await openScreen(`${APPROVALS}?view=rules`, { world });
  // findByText fails on more than one match, so this also shows that the rule with two types has
  // no warning.
  const warning = await screen.findByText(/^What this rule was for has been deleted/);
  expect(warning.closest("li")?.textContent).toContain("Pass type: —");
});

test("of two approvers with one name, the form tells which is which, and the rule keeps the name", async () => {
  const world = new World();
  // Gives the producer the name of another approver, so that the name alone no longer tells the
  // two apart.
  world.users.change(USERS.producer.id, { firstName: "Mara", lastName: "Lindqvist" });
  await openScreen(`${APPROVALS}?view=rules`, { world });
  await press("Add a rule");
  const dialog = await findDialog();
  await choose(/^People/, `Mara Lindqvist (${USERS.producer.email})`, dialog);
  await press("Save", dialog);
  await screen.findByText("Rule saved");
  // The email that the form adds to the choice isn't part of the stored name. The new rule is the
  // last one, hence at(-1).
  expect(approvalRules(world).all().at(-1)?.steps[0]?.approvers).toEqual([
    { customer_id: Number(USERS.producer.id), name: "Mara Lindqvist" },
  ]);
});
