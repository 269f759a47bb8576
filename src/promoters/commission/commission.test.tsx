/*
 * Works the commission screens as a user would and checks the words shown, the requests sent and
 * the changes stored. Tests mostly start with open, which makes a fresh World with promoters
 * switched on and then loads a path. The two tests about absent commission call openScreen
 * themselves, because open would switch promoters on. A change by somebody else is played by
 * writing to the world directly while a screen is already showing older data.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { addPromoter, setCommission, switchPromotersOn } from "../../../local-api/promoters/commission/people.ts";
import { commissionSettings } from "../../../local-api/promoters/commission/settings.ts";
import { madeUpCustomer } from "../../../local-api/sales/customers.ts";
import { addLargeEvent } from "../../../local-api/sales/large-event.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { World } from "../../../local-api/world.ts";
import { parseCommissionTerms } from "./commission-terms";
import { describeCommissionTerms } from "./describe-commission";

/**
 * The id is the 10 of the /brand/10 paths, so changes written to the world reach the brand on
 * screen.
 */
const BRAND = { scope: "brand", id: "10" } as const;
/**
 * Spread into setCommission calls to sign a change with another person's name.
 */
const BY_SOMEBODY = { at: 0, by: "Tobias Okafor" };

function open(path: string, prepare?: (world: World) => void) {
  const world = new World();
  switchPromotersOn(world);
  // Runs before the screen opens, so that the first load already has this data.
  prepare?.(world);
  return openScreen(path, { world });
}

/**
 * The text must occur once in the named table, since findByText throws on several matches. The row
 * is then found by climbing from that text.
 */
const rowOf = async (text: string, table: string) =>
  (await within(await screen.findByRole("table", { name: table })).findByText(text)).closest<HTMLElement>("tr")!;

async function fromMenu(row: HTMLElement, name: string, user: { click: (element: Element) => Promise<void> }) {
  // getByRole throws on more than one match, so the row must have a single button. The menu item
  // is looked for in the whole screen, not in the row.
  await user.click(within(row).getByRole("button"));
  await user.click(await screen.findByRole("menuitem", { name }));
}

test("a tiered structure is made, becomes the default, and then can't be archived", async () => {
  const { user, sent } = await open("/brand/10/team/commission");
  await press("Create structure");
  await fill({ Name: "Street team" }, await findDialog());
  await choose("How promoters earn", "Tiers");
  await press("Add tier");
  await press("Add tier");
  // The form starts with one tier, so two more make three starts.
  const starts = screen.getAllByLabelText("From ticket");
  // The first start is already 1. Typing 5 into both others makes the third no greater than the
  // second, so just the third is marked invalid.
  for (const start of starts.slice(1)) await user.type(start, "5");
  // Places 0, 1 and 2 get 4, 5 and 6 percent.
  for (const [place, rate] of screen.getAllByLabelText("Percentage").entries()) await user.type(rate, `${place + 4}`);
  await press("Create structure", await findDialog());
  await waitFor(() =>
    expect(starts.map((start) => start.getAttribute("aria-invalid") === "true")).toEqual([false, false, true]),
  );

  // Adds to the 5 that is there, making 50. The starts 1, 5, 50 now rise, and the form's own
  // checks pass; they don't look for a taken name, which is the next refusal.
  await user.type(starts[2]!, "0");
  await press("Create structure", await findDialog());
  await screen.findByText("Another structure has this name.");
  await fill({ Name: "Climbers" }, await findDialog());
  await press("Create structure", await findDialog());
  await screen.findByText("Climbers saved");

  // Each range ends one ticket before the next start: 5 gives "1 to 4", 50 gives "5 to 49".
  const terms = "4% for tickets 1 to 4, 5% for tickets 5 to 49, then 6% from ticket 50";
  await press("Change default");
  await choose("Commission", `Climbers (${terms})`, await findDialog());
  await press("Save default");
  await screen.findByText(`New default: ${terms}. It counts for sales from now on. Let your promoters know.`);
  await press("Save default", await findDialog());
  await screen.findByText("Default commission saved.");

  // The row's menu is on the page behind, so the dialog has to be gone first.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await fromMenu(await rowOf("Climbers", "Commission structures"), "Archive", user);
  await screen.findByText(/This is the default commission for your brand\./);
  // The message is on screen by now, so an empty list shows that no archive request went out for
  // it.
  expect(sent("POST /api/promoter-commission/brand/10/structures/1001/archive")).toEqual([]);
});

test("a default that somebody else changed meanwhile is overwritten only when asked", async () => {
  const { world } = await open("/brand/10/team/commission/default");
  await choose("Commission", "No commission", await findDialog());
  // Written after the dialog has opened, so the dialog still holds the earlier default when it
  // saves.
  setCommission(world, BRAND, { mode: "structure", structureId: "2", ...BY_SOMEBODY });
  await press("Save default");
  await screen.findByText("Change the default commission?");
  await press("Save default", await findDialog());
  await press("Save mine instead");
  await screen.findByText("Default commission saved.");
  // Newest first: the choice just saved, the change made meanwhile, and the one that was there
  // before. The overwritten change stays in the history.
  expect(
    commissionSettings(world)
      .find("brand/10/default")!
      .changes.map(({ mode }) => mode),
  ).toEqual(["none", "structure", "structure"]);
});

test("60 of 2,000 promoters are changed across pages, but for one whose commission has just changed", async () => {
  const { user, world } = await open("/brand/10/team/commission?sort=name&direction=asc&size=30", (prepared) => {
    // Adds 1,994 people. "Aa" sorts them to the front, and adding 10,000 gives each number five
    // digits, so order by text equals order by number. With 30 to a page, the second page starts
    // at 10040.
    for (let number = 10; number < 2004; number++)
      addPromoter(prepared, { ...madeUpCustomer(number), firstName: "Aa", lastName: String(10_000 + number) }, ["10"]);
  });
  const card = within(
    await screen.findByRole("table", { name: "Promoters" }).then((table) => table.closest("section")!),
  );
  await card.findByText("Aa 10010");
  // The first checkbox ticks the whole page, so doing this on two pages picks 60 people.
  await user.click(card.getAllByRole("checkbox")[0]!);
  await user.click(card.getByRole("button", { name: /next/i }));
  await card.findByText("Aa 10040");
  await user.click(card.getAllByRole("checkbox")[0]!);
  // This is Aa 10010, already ticked on the first page. Their commission changes after the screen
  // read it, so they are left out and 59 of 60 are changed.
  setCommission(world, BRAND, { mode: "none", ...BY_SOMEBODY }, ["500010"]);

  await press("Change commission for 60 people");
  await choose("Commission", /^Student ambassadors/, await findDialog());
  await press("Save");
  await screen.findByText("Commission changed for 59 people.");
  screen.getByText(/^Aa 10010's commission changed a moment ago/);
  await screen.findByRole("button", { name: "Change commission" });
});

test("a promoter's record pages through the events they earned at, each with its sales", async () => {
  const { user } = await open("/brand/10/team/commission/promoters/3", (world) => {
    // Eight events, with every order given to promoter 3, are enough for the drawer to need a
    // second page.
    for (let made = 0; made < 8; made++)
      for (const order of salesOf(world, addLargeEvent(world, 1).id).orders) order.promoterId = "3";
  });
  const drawer = await findDialog();
  await user.click(await within(drawer).findByRole("button", { name: /next/i }));
  await user.click((await within(drawer).findByText("Paper Garden, Kyoto")).closest("tr")!.querySelector("button")!);
  await within(drawer).findByText(/^Order #110/);
});

test("a team row changes a promoter's commission, starting from a structure that is archived by now", async () => {
  // Set before the screen opens, so the dialog starts from this structure and must still name it
  // although it is archived.
  const { user, sent } = await open("/brand/10/team?role=promoter", (world) =>
    setCommission(world, BRAND, { mode: "structure", structureId: "4", ...BY_SOMEBODY }, ["3"]),
  );
  await fromMenu((await screen.findByText("Ines Ferreira")).closest("tr")!, "Change commission", user);
  await screen.findByText("Launch season (archived) (20% of each ticket)");
  await choose("Commission", "Default commission: 10% of each ticket", await findDialog());
  await press("Save");
  await screen.findByText("Ines Ferreira's commission changed.");
  // The request carries the version that the screen saw, by promoter, which lets a change made
  // meanwhile be noticed. Mode "default" goes without a structure id.
  expect(sent("POST /api/promoter-commission/brand/10/promoters/change")).toEqual([
    { customer_ids: [3], mode: "default", expected_versions: { 3: 1 }, source: "team_page" },
  ]);
});

test("at an event, the default of whoever has a commission of their own for all events is that one", async () => {
  const { user } = await open("/event/101/team/commission");
  await user.click(within(await rowOf("José van der Berg", "Promoters")).getByRole("checkbox"));
  await press("Change commission for 1 person");
  within(await findDialog()).getByText(/^Their own for all events: /);
  await press("Cancel", await findDialog());

  await user.click(screen.getAllByRole("checkbox")[0]!);
  await press(/^Change commission for \d+ people/);
  // With several people picked, Save can't be pressed before a commission is chosen.
  expect(within(await findDialog()).getByRole<HTMLButtonElement>("button", { name: "Save" }).disabled).toBe(true);
  await choose("Commission", /^Default commission/, await findDialog());
  screen.getByText(/^José van der Berg goes back to their own commission for all events\. /);
  await choose("Commission", "No commission", await findDialog());
  // The note belongs to choosing the default. "No commission" applies to everybody alike, so it
  // must vanish.
  expect(screen.queryByText(/goes back/)).toBeNull();
});

test("without commission its address leads to the team", async () => {
  // No world with promoters switched on is passed, so the address has nothing to show.
  await openScreen("/event/101/team/commission/default");
  await waitFor(() => expect(location.pathname).toBe("/event/101/team"));
  expect(screen.queryByRole("tab", { name: "Commission" })).toBeNull();
});

test("where the server leaves open whether there is commission, its library decides", async () => {
  const world = new World();
  // A function, so that each call looks at the screen as it is then.
  const tab = () => screen.queryByRole("tab", { name: "Commission" });
  await openScreen("/event/101/team", { world, sendsNamedOnly: true });
  // Before the loading ends the tab would be missing anyway, so its absence proves something only
  // once no query is running.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(tab()).toBeNull();

  switchPromotersOn(world);
  await openScreen("/event/101/team", { world, sendsNamedOnly: true });
  await waitFor(() => expect(tab()).not.toBeNull());
});

test("terms in words", async () => {
  // The wording functions read the language and formats through getI18n and getFormat, so a screen
  // is opened first to have them ready.
  await open("/brand/10/team/commission");
  const amounts = ["GBP", "EUR"].map((currency) => ({ currency, amount_minor: 150 }));
  // Id 1 has no name and stands for a removed type. Five rows are two more than a sentence names.
  const ticket_types = [1, 2, 3, 4, 5].map((id) => ({
    ticket_type_id: id,
    ticket_type_name: id > 1 ? `T${id}` : null,
    rate: id,
  }));
  // An undefined currency asks for every currency. No options are passed to the parser, so 150 is
  // read with 2 digits as 1.50. The first case also shows that a tier without a start begins at
  // ticket 1.
  const cases: [kind: string, terms: object, currency: string | undefined, sentence: string][] = [
    ["tiered", { tiers: [{ rate: "33.333" }] }, undefined, "33.33% from ticket 1"],
    ["flat_per_ticket", { amounts }, undefined, "£1.50 or €1.50 per ticket, in the order's currency"],
    ["flat_per_order", { amounts }, "EUR", "€1.50 per order"],
    ["flat_per_ticket", { amounts }, "USD", "Nothing in USD"],
    [
      "per_ticket_type",
      { base: { rate: "abc" }, ticket_types },
      undefined,
      "abc% of each ticket; Removed ticket type 1%; T2 2%; T3 3% and 2 more ticket types",
    ],
  ];
  for (const [kind, terms, currency, sentence] of cases)
    expect(describeCommissionTerms(parseCommissionTerms(kind, terms), currency)).toBe(sentence);
});
