/*
 * Drives the payouts screens against a local World, from making and cancelling statements to
 * signing events off and undoing that. Each test opens a screen on a fresh World, and otherTab, a
 * client signed in to the same World, changes records without the screen's knowledge to bring
 * about conflicts. The calls through otherTab carry an expected_version, which has to fit the
 * changes made before them, so their order matters.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { describe, expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { switchPromotersOn } from "../../../local-api/promoters/commission/people.ts";
import { addLargeSalesTeam } from "../../../local-api/promoters/insights/large-team.ts";
import { statements, statusOf } from "../../../local-api/promoters/payouts/statements.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/team/commission/payouts";
const API = "promoter-commission/brand/10";
const REASON = "Some refunds are still open";

/**
 * Promoters are switched on before the screen opens, so that its first requests already find them
 * on.
 */
async function open(path: string) {
  const world = new World();
  switchPromotersOn(world);
  return { otherTab: signIn(USERS.owner, world), ...(await openScreen(path, { world })) };
}

/**
 * Reads the status from the World, not from the page. The id has to exist there, as the result of
 * find is used unchecked.
 */
const statusIn = (world: World, id: string) => statusOf(statements(world).find(id)!);

describe("statements", () => {
  test("are made once for the chosen people, also when the first answer is lost, and open from the receipt", async () => {
    const { user, world, otherTab, failNext, sent } = await open(PAGE);
    // Commission goes on a statement only once its event is signed off. confirm_warnings is needed
    // because event 101 hasn't ended yet.
    await otherTab.put(`${API}/sign-offs/101`, { state: "signed_off", expected_version: 0, confirm_warnings: true });
    const before = statements(world).all().length;
    // One person can have a row for each currency. Choosing all of them still has to count as one
    // person in the dialog.
    for (const box of await screen.findAllByRole("checkbox", { name: /^Choose Ines/ })) await user.click(box);
    await press("Create statements");
    const dialog = await findDialog();
    within(dialog).getByText("People: 1 person");

    await user.click(within(dialog).getByRole("radio", { name: "Only some events" }));
    // Once the choice is limited to some events, at least one has to be ticked before the button
    // works.
    expect(within(dialog).getByRole("button", { name: "Create statements" })).toHaveProperty("disabled", true);
    await user.click(await within(dialog).findByRole("checkbox", { name: /^Winter Lights: Opening Night .*2027$/ }));
    // The World carries the request out but the screen gets no answer, so the second press reaches
    // a server that has already made the statement.
    failNext("POST /api/promoter-commission", { status: 0, isCarriedOut: true });
    await press("Create statements", dialog);
    await within(dialog).findByRole("alert");
    await press("Create statements", dialog);

    await screen.findByText("1 statement made");
    const [first, second] = sent("POST /api/promoter-commission");
    expect(first).toMatchObject({ customer_ids: [3], currency: null, event_ids: ["101"] });
    // The retry has to repeat the first request in full. The count below then shows that two
    // requests made one statement.
    expect(second).toEqual(first);
    expect(statements(world).all()).toHaveLength(before + 1);

    await press("Open");
    // Closing the opened statement has to lead back to the start, with the prompt to choose
    // promoters and no longer the receipt.
    await user.click(within(await screen.findByRole("dialog", { name: /Ines.*statement/ })).getByLabelText("Close"));
    await screen.findByText("Choose the promoters to create statements for.");
  });

  test("for several people show their progress, then who got none, and the list follows", async () => {
    const { user } = await open(PAGE);
    await screen.findAllByRole("checkbox", { name: /^Choose Ines/ });
    // The first checkbox on the page stands for the whole list, which is how the progress below
    // comes to count to 6.
    await user.click(screen.getAllByRole("checkbox")[0]!);
    await press("Create statements");
    await press("Create statements", await findDialog());
    // The digit is left open because the test may catch the progress at any step.
    await screen.findByText(/^Making statements: \d of 6/);
    await screen.findByText("3 statements made");
    within(screen.getByRole("region", { name: "No statement for" })).getByText("Ines Ferreira");
    await press("Done");
    // Nothing is reloaded by hand here: the list has to pick up the new statement by itself and
    // offer to open it with its sum.
    await screen.findByRole("button", { name: /^Open Mateusz.*£9.00/ });
  });

  test("are made for people who were chosen on different pages", async () => {
    const { user, world, otherTab } = await open(`${PAGE}/events`);
    // The team is added while the events tab is open, before the People tab is shown, so that the
    // list of people loads with it.
    addLargeSalesTeam(world, 30, 300);
    const signOff = { state: "signed_off", expected_version: 0, confirm_warnings: true };
    await otherTab.put(`${API}/sign-offs/${world.events.all().at(-1)!.id}`, signOff);
    await user.click(await screen.findByRole("tab", { name: "People" }));
    const [first] = await screen.findAllByLabelText(/^Choose .* in GBP/);
    await user.click(first!);
    await press("Next page");
    // Waits until the first page's row has left the document. The next click then surely falls on
    // the second page, and the first choice has to outlive its own checkbox.
    await waitFor(() => expect(first!.isConnected).toBe(false));
    await user.click(screen.getByLabelText("Choose Noor Rossi in GBP"));
    await press("Create statements");
    await press("Create statements", await findDialog());
    await screen.findByText("2 statements made");
  });

  test("of one person that are several lead to their list, whose amounts add up to the sum", async () => {
    const { user, otherTab } = await open(`${PAGE}/events`);
    // Signing off and requesting one event at a time gives two statements. Signing off both events
    // before a single request could put them on one.
    for (const event of ["101", "102"]) {
      const signOff = { state: "signed_off", expected_version: 0, confirm_warnings: true };
      await otherTab.put(`${API}/sign-offs/${event}`, signOff);
      await otherTab.post(`${API}/statement-requests`, { customer_ids: ["3"] });
    }
    await user.click(await screen.findByRole("tab", { name: "People" }));
    const link = await screen.findByRole("link", { name: /^See Ines Ferreira's statements, £/ });
    // Drops the pound sign to get a number. That works for sums below a thousand only, as a
    // separator would turn the result into NaN.
    const sum = Number(link.textContent!.slice(1));
    await user.click(link);
    await screen.findByRole("table", { name: "Statements" });
    const amounts = (await screen.findAllByText(/^£\d/)).map(({ textContent }) => Number(textContent!.slice(1)));
    expect(amounts).toHaveLength(2);
    // The amounts are pounds with decimals, whose floating-point sum can be off by a tiny
    // fraction, so an exact comparison could fail.
    expect(amounts[0]! + amounts[1]!).toBeCloseTo(sum);
  });

  test("a cancel needs a reason, and shows in the history", async () => {
    const { world } = await open(`${PAGE}/statements/7005`);
    await press("Cancel statement");
    const dialog = await screen.findByRole("dialog", { name: /^Cancel Ines/ });
    // The text has ten characters with its closing space and nine without, and the button has to
    // stay disabled.
    await fill({ Reason: "Too short " }, dialog);
    expect(within(dialog).getByRole("button", { name: "Cancel statement" })).toHaveProperty("disabled", true);
    await fill({ Reason: REASON }, dialog);
    await press("Cancel statement", dialog);
    await screen.findByText(`Reason: ${REASON}`);
    expect(statusIn(world, "7005")).toBe("cancelled");
    // The button goes only when the page has caught up with the cancelled statement, hence the
    // wait.
    await waitFor(() => expect(screen.queryByRole("button", { name: "Cancel statement" })).toBeNull());
  });

  test("one that another tab has cancelled can only be loaded again", async () => {
    const { otherTab } = await open(`${PAGE}/statements/7005`);
    await press("Cancel statement");
    const dialog = await screen.findByRole("dialog", { name: /^Cancel Ines/ });
    await fill({ Reason: REASON }, dialog);
    // This uses version 1, the one the screen has loaded too. It goes through first, which leaves
    // the screen's own cancel with an outdated version.
    await otherTab.post(`${API}/statements/7005/cancel`, { expected_version: 1, reason: "The other tab's reason" });
    await press("Cancel statement", dialog);
    await screen.findByText("Someone else changed this statement while you had it open.");
    // The statement is already cancelled, so going on with the same cancel would lead nowhere, and
    // loading again is the one way out.
    expect(screen.queryByRole("button", { name: "Keep editing" })).toBeNull();
    await press("Load the latest version");
    await waitFor(() => expect(screen.queryByRole("dialog", { name: /^Cancel Ines/ })).toBeNull());
    await screen.findByText("Reason: The other tab's reason");
  });

  test("one that doesn't exist leads back to the list", async () => {
    await open(`${PAGE}/statements/1`);
    await screen.findByText("This statement is no longer available.");
    // This label belongs to the list, so finding it shows that the list has loaded and not just
    // the message.
    await screen.findByText("Payment failed");
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  });
});

describe("a sign-off", () => {
  test("of an event that hasn't ended waits for the box", async () => {
    const { user, sent } = await open("/event/101/team/commission/sign-off");
    await press("Mark ready to pay");
    await screen.findByText("Tick the box to mark it ready before it ends.");
    // The missing tick has to be caught on the screen: no request may have gone out by now.
    expect(sent("PUT /api/promoter-commission")).toEqual([]);
    await user.click(screen.getByRole("checkbox", { name: /even though the event hasn't ended/ }));
    await press("Mark ready to pay");
    await screen.findByText(/^Ends .* Marked by Mara/);
  });

  test("is undone with its open statements, after a conflict that keeps the reason", async () => {
    const { user, world, otherTab } = await open(`${PAGE}/events/110`);
    await screen.findByText("2 statements with this event aren't approved yet:");
    await fill({ Reason: REASON }, await findDialog());
    await press("Mark as not ready");
    await screen.findByText("Tick the box, or cancel these statements first.");
    await user.click(screen.getByRole("checkbox", { name: "Cancel these statements too" }));

    const path = `${API}/sign-offs/110`;
    // The undo expects version 1 and the new sign-off version 2, so the event ends up signed off
    // as before while the screen still holds version 1.
    await otherTab.put(path, { state: "open", expected_version: 1, reason: REASON, cancel_open_statements: true });
    await otherTab.put(path, { state: "signed_off", expected_version: 2 });
    // The two statements listed at first were cancelled with the other tab's undo. This one is
    // new, and is the single statement that the screen's undo cancels below.
    const { data } = await otherTab.post(`${API}/statement-requests`, { customer_ids: ["3"], event_ids: ["110"] });
    // The first press meets the conflict. Keep editing has to keep the reason and take up the new
    // version, so that the second press goes through without filling in anything again.
    await press("Mark as not ready");
    await press("Keep editing");
    await press("Mark as not ready");

    await screen.findByText(/^Cancell?ing 1 statement/);
    expect(statusIn(world, data.statements[0].id)).toBe("cancelled");
    await screen.findByRole("button", { name: "Mark ready to pay" });
  });

  test("that another tab has made is a conflict, not an undo", async () => {
    const { user, otherTab } = await open(`${PAGE}/events/101`);
    await user.click(await screen.findByRole("checkbox", { name: /even though/ }));
    // Both tabs want the same state, so the screen's goal is already met. It still has to report a
    // conflict, and must not take the press for an undo.
    await otherTab.put(`${API}/sign-offs/101`, { state: "signed_off", expected_version: 0, confirm_warnings: true });
    await press("Mark ready to pay");
    await screen.findByText("Someone else changed this event while you had it open.");
    expect(screen.queryByRole("button", { name: "Keep editing" })).toBeNull();
    await press("Load the latest version");
    // After loading again the screen offers the opposite action, which asks for a reason.
    await fill({ Reason: REASON }, await findDialog());
    await press("Mark as not ready");
    await screen.findByText(/is no longer ready to pay promoters/);
  });

  test("is locked by an approved statement", async () => {
    await open(`${PAGE}/events/107`);
    await screen.findByText("This event is on an approved statement, so this can't be undone.");
    // The button has to be gone altogether, not just disabled, with the text above giving the
    // reason.
    expect(screen.queryByRole("button", { name: "Mark as not ready" })).toBeNull();
  });
});

test("a brand whose payouts were switched off meanwhile is told so", async () => {
  const { user, world } = await open(PAGE);
  await screen.findAllByRole("checkbox", { name: /^Choose Ines/ });
  // The flag changes after the page has loaded, so the screen can learn of it only from the
  // requests of the next tab.
  world.brands.change("10", { flagEnablePromoterPayouts: false });
  await user.click(await screen.findByRole("tab", { name: "Statements" }));
  await screen.findByText("Varivuvi payouts aren't switched on yet");
});
