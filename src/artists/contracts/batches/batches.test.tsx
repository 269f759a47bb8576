/*
 * Drives the real screen against an in-memory server world and checks both what the user reads and
 * what the world then holds. Most tests put acts into a world, open the contracts page and press
 * through the chooser; two work without the screen, one through the API and one on the retry rule
 * alone. The clock of the world is stopped where a test needs to see a batch before it has done
 * its work, and moved on by hand afterwards.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, openScreen, press } from "@/test/screen";
import { artistFields, artists } from "../../../../local-api/artists/artists.ts";
import { contractBatches } from "../../../../local-api/artists/contract-batches.ts";
import { contracts } from "../../../../local-api/artists/contracts.ts";
import { messagesOf } from "../../../../local-api/outside/messages.ts";
import { USERS } from "../../../../local-api/seed.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { World } from "../../../../local-api/world.ts";
import { toTryAgain } from "./contract-batches";

const ADDRESS = "/event/105/management/contracts";

/**
 * Adds acts with the ids 9001, 9002 and so on, each with a fee and a performance date. Two of them
 * are special: Act 1 has an address at another domain, and Act 2 has no email address, so its
 * contract can only be a draft.
 */
function worldWithActs(count: number) {
  const world = new World();
  const base = {
    ...artistFields,
    eventId: "105",
    version: 1,
    created_at: "",
    updated_at: "",
    fee_amount_cents: 50_000,
    performance_date: world.events.find("105")!.startDate!.slice(0, 10),
  };
  for (let place = 1; place <= count; place++) {
    const address = place === 1 ? "act1@busy.example" : `act${place}@acts.example`;
    artists(world).add({
      ...base,
      id: String(9000 + place),
      display_name: `Act ${place}`,
      primary_contact_name: "Ines",
      primary_contact_email: place === 2 ? null : address,
    });
  }
  return world;
}

test("many contracts go out at once, whoever is in doubt is reminded, and nobody gets two", async () => {
  const world = worldWithActs(12);
  const client = signIn(USERS.owner, world);
  const { data: sources } = await client.get("event/105/contracts/sources");
  const template = sources.templates.find(({ kind }: { kind: string }) => kind === "performer").id;
  // Act 12 gets a contract beforehand, so it starts unticked and 11 of the 12 acts remain for the
  // batch.
  await client.post("event/105/contracts", { source: "performer", source_id: 9012, template_id: template });

  // With the clock stopped the batch stays at 0 of 11 until the test advances the time.
  world.clock.stop();
  const { failNext, user } = await openScreen(ADDRESS, { world });
  await press("Send several");
  const before = await screen.findByRole("checkbox", { name: "Act 12" });
  expect((before as HTMLInputElement).checked).toBe(false);
  await press("Check the contracts");
  await screen.findByText("11 contracts from the template Standard performer agreement.");
  screen.getByText("1 contract stays a draft, because an email address or details are missing.");
  // The server carries the request out, but the client gets no answer. The pattern ends at the
  // collection's path, so the preview requests go through untouched.
  failNext(/contract-batches$/, { status: 0, isCarriedOut: true });
  await press("Send 11 contracts");
  await screen.findByText(/may have been saved/);
  await press("Send 11 contracts");
  // The second press repeats the same input, and must lead to the batch that the first one made
  // instead of a second.
  expect(contractBatches(world).all()).toHaveLength(1);
  const results = await screen.findByRole("dialog", { name: "How the contracts went" });
  await within(results).findByText("0 of 11 done so far…");

  // The server works on while nobody looks.
  world.clock.advance(10_000);
  await openScreen(ADDRESS, { world });
  await user.click(await screen.findByRole("button", { name: /11 contracts from Standard/ }));
  const later = await screen.findByRole("dialog", { name: "How the contracts went" });
  await within(later).findByText(/^11 of 11 done on/);
  // The 11 are made up of 9 sent, Act 2 kept as a draft, and Act 1, whose sending is in doubt.
  within(later).getByText("9 sent");
  within(later).getByText("1 saved as a draft");
  // Act 1 already has a contract, so the retry is a reminder and not a new batch. The count of
  // sent contracts goes from 9 to 10 and the button disappears; Act 2's draft isn't offered for a
  // retry.
  await press("Try again for 1 person", later);
  await within(later).findByText("10 sent");
  await waitFor(() => expect(within(later).queryByRole("button", { name: /Try again/ })).toBeNull());
  // 11 contracts from the batch and the one made for Act 12 beforehand: the retry has added none.
  expect(contracts(world).all(({ eventId }) => eventId === "105")).toHaveLength(12);
  expect(messagesOf(world).all(({ to }) => to === "act1@busy.example")).toHaveLength(1);

  await press("Open the contract for Act 2", later);
  await screen.findByRole("dialog", { name: "Act 2" });
});

test("two people who send the same contracts at once make one for each", async () => {
  const world = worldWithActs(3);
  world.clock.stop();
  const client = signIn(USERS.owner, world);
  const { data: sources } = await client.get("event/105/contracts/sources");
  const template_id = Number(sources.templates.find(({ kind }: { kind: string }) => kind === "performer").id);
  const asked = { source_kind: "booking", recipient_ids: [9001, 9002, 9003], template_id, send: true };
  await client.post("event/105/contract-batches", asked);
  // Another user asks for the very same batch while the clock stands still, so both requests are
  // in before any contract is made. Three contracts at the end, not six, show that each act got
  // one.
  await signIn(USERS.admin, world).post("event/105/contract-batches", asked);
  world.clock.advance(5000);
  expect(contracts(world).all(({ eventId }) => eventId === "105")).toHaveLength(3);
});

test("speakers get their own agreement, and performers theirs", async () => {
  const world = worldWithActs(4);
  // Acts 1 and 2 become speakers. As Act 1 is the first without a contract, the chooser starts
  // with the speaker template and ticks just these two.
  for (const id of ["9001", "9002"]) artists(world).change(id, { participant_kind: "speaker" });
  await openScreen(ADDRESS, { world });
  await press("Send several");
  await screen.findByText("Standard speaker agreement");
  const ticked = () =>
    screen.getAllByRole<HTMLInputElement>("checkbox", { name: /^Act/ }).map(({ checked }) => checked);
  expect(ticked()).toEqual([true, true, false, false]);
  await choose(/^Template/, "Standard performer agreement");
  // A template of another kind turns the ticks round: the speakers have a template of their own,
  // so they drop out and the two performers come in.
  await waitFor(() => expect(ticked()).toEqual([false, false, true, true]));
  await press("Check the contracts");
  await screen.findByText("2 contracts from the template Standard performer agreement.");
});

test("whoever is about to send contracts reads who has got one from a colleague meanwhile", async () => {
  const world = worldWithActs(3);
  const client = signIn(USERS.admin, world);
  const { data: sources } = await client.get("event/105/contracts/sources");
  const template_id = Number(sources.templates.find(({ kind }: { kind: string }) => kind === "performer").id);
  await openScreen(ADDRESS, { world });
  await press("Send several");
  await press("Check the contracts");
  await screen.findByText(/^3 contracts from/);
  // Made after the preview was shown, so the preview fetched on submit differs from the one on
  // screen. The user gets the new one to read, and no batch exists yet.
  await client.post("event/105/contracts", { source: "performer", source_id: 9003, template_id });
  await press("Send 3 contracts");
  await screen.findByText("1 person already has a contract.");
  expect(contractBatches(world).all()).toHaveLength(0);
});

test("trying again reminds those who wait for their contract, and makes one for those who got none", () => {
  // Shared defaults for the items below. Item 1 still waits for its person and is reminded; item 2
  // was declined and is left alone; item 3 has no contract and gets a new one; item 4 can't be
  // found, so a retry would be pointless; item 5 went well.
  const item = { name: "", contractStatus: null, contractId: null, errorCode: null };
  const contracts = [
    { ...item, id: "1", status: "uncertain", contractId: "51", contractStatus: "sent" },
    { ...item, id: "2", status: "uncertain", contractId: "52", contractStatus: "declined" },
    { ...item, id: "3", status: "failed", errorCode: "other" },
    { ...item, id: "4", status: "failed", errorCode: "not_found" },
    { ...item, id: "5", status: "sent", contractId: "55" },
  ];
  expect(toTryAgain({ contracts })).toEqual({ contractIds: ["51"], recipientIds: ["3"] });
});
