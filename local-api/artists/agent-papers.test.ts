/*
 * Checks how papers follow their documents and acts, and what applying them does to costs and
 * bookings. The tests send requests through the client from signIn, then look at the response or
 * straight into the world's tables. Reading a file takes time on the world's clock, so it has to
 * be advanced after an upload before the facts can be relied on. The acts are seeded ones of event
 * 101, where booking 4 is Mira Solberg.
 */
import { expect, it } from "vitest";
import { SECOND } from "../clock.ts";
import { signIn } from "../test-client.ts";
import { agentPapers } from "./agent-papers.ts";
import { tasks } from "../workspace/tasks.ts";
import { artists } from "./artists.ts";
import { costs } from "./deals.ts";
import { documents, filingOf } from "./documents.ts";
import { payablesAt } from "./payables.ts";

it("sends an act's advance what its rider's newer version says", async () => {
  const { world, post, patch } = signIn();
  const [rider] = documents(world).all(({ title }) => title === "Juniper Vale rider.pdf");
  const form = new FormData();
  form.append("event_id", "101");
  form.append("file", new File(["Rider\nTowels: 12"], "Juniper Vale rider v2.txt"));
  const { data: newer } = await post("brand/10/documents/upload", form);
  const filing = filingOf(world, Number(rider!.id))!;
  await patch(`event/101/document-subjects/${filing.id}`, { replaced_by_document_id: newer.id });
  world.clock.advance(10 * SECOND);
  const riders = agentPapers(world).all(({ filename }) => filename.startsWith("Juniper Vale rider"));
  // toMatchObject also compares the length of an array, so this fails if the older version is
  // still listed as a paper of its own.
  expect(riders).toMatchObject([{ filename: "Juniper Vale rider v2.txt", status: "confirmed", facts_state: "read" }]);
  expect(riders[0]!.text).toContain("Towels: 12");
});

it("gives an act that is taken off and booked again its files and tasks back", async () => {
  const { world, ...client } = signIn();
  await client.delete("event/101/talent-bookings/4");
  // The request carries only the name, so the name is what connects the new booking with the one
  // taken off.
  const { data: again } = await client.post("event/101/talent-bookings", { display_name: "Mira Solberg" });
  const { acts } = (await client.get("event/101/paperwork")).data;
  const papers = acts.find((act: { talent_booking_id: number }) => act.talent_booking_id === again.id).papers;
  expect(papers.length).toBeGreaterThan(0);
  const [contract] = documents(world).all(({ title }) => title === "Mira Solberg contract.pdf");
  const filing = { subject_ref: String(again.id), section_key: "finance" };
  expect(filingOf(world, Number(contract!.id))).toMatchObject(filing);
  // A length of exactly 1 catches both a lost task and a doubled one.
  expect(tasks(world).all(({ subject_id }) => subject_id === String(again.id))).toHaveLength(1);
});

it("has a file replace nothing of an act that it no longer stands with", async () => {
  const { world, post } = signIn();
  const [rider, other] = ["Mira Solberg rider.pdf", "Juniper Vale rider.pdf"].map(
    (name) => agentPapers(world).all(({ filename }) => filename === name)[0]!,
  );
  const [own, wrong] = [rider!.talent_booking_id, other!.talent_booking_id];
  const replacedAt = async (talent_booking_id: number | null) => {
    await post(`event/101/paperwork/papers/${rider!.id}/confirm`, { kind: rider!.kind, talent_booking_id });
    // rider is the stored row itself, so it shows what the confirm request has just changed.
    return rider!.previous?.filename;
  };
  // The order matters: the rider first goes to the other act, where that act's rider becomes its
  // previous version, and then back to its own, where nothing is left to replace.
  expect([await replacedAt(wrong), await replacedAt(own)]).toEqual(["Juniper Vale rider.pdf", undefined]);
});

/**
 * Uploads for booking 4 with the kind given, so the paper is confirmed at once and the later steps
 * accept it. The five seconds let the reading finish. Returns the paper's path for further calls.
 */
const addFile = async (client: ReturnType<typeof signIn>, name: string, text: string, kind: string) => {
  const form = new FormData();
  form.append("file", new File([text], name));
  form.append("talent_booking_id", "4");
  form.append("kind", kind);
  const { data } = await client.post("event/101/paperwork/papers", form);
  client.world.clock.advance(5 * SECOND);
  return `event/101/paperwork/papers/${data.id}`;
};

it("owes a corrected invoice in place of the first one, with what was paid of that, and by the same supplier only", async () => {
  const client = signIn();
  const { world, post } = client;
  const owed = () =>
    payablesAt(world, "101")
      .filter(({ what, performer_name }) => what === "backline" && performer_name === "Mira Solberg")
      .map(({ total_cents, outstanding_cents }) => [total_cents, outstanding_cents]);
  const addInvoice = async (name: string, amount_cents: number, issuer = "Quayside Backline") => {
    const paper = await addFile(client, name, `Total: ${amount_cents}`, "invoice");
    const { status } = await post(`${paper}/invoice`, { part: "backline", amount_cents, currency: "GBP", issuer });
    expect(status).toBe(200);
  };
  await addInvoice("Backline invoice.txt", 60_000);
  const cost = costs(world)
    .all(({ what }) => what === "backline")
    .at(-1)!;
  const paid = { payable_kind: "cost", payable_id: Number(cost.id), currency: "GBP", paid_on: "2027-01-02" };
  await post("event/101/payments", { ...paid, amount_cents: 60_000 });
  await addInvoice("Backline invoice v2.txt", 65_000);
  // The 60,000 already paid counts against the corrected 65,000, in one entry rather than two.
  expect(owed()).toEqual([[65_000, 5_000]]);
  await addInvoice("Backline invoice v3.txt", 20_000, "Harbour Sound & Light");
  // Another supplier's invoice corrects nothing, even for the same part, so it is owed beside the
  // first.
  expect(owed()).toHaveLength(2);
});

// Booking 4 starts out in pounds. A fee in euros switches the currency and clears the parts that
// the file doesn't name, while one in pounds leaves the deposit at 32,500. A euro deposit without
// a fee leaves the money as it was; the set length gives that request something to write.
it.each([
  ["Fee: €900", { fee_amount_cents: 90_000, deposit_amount_cents: 0, balance_amount_cents: 0, fee_currency: "EUR" }],
  ["Fee: €900\nDeposit: €300", { deposit_amount_cents: 30_000, balance_amount_cents: 0, fee_currency: "EUR" }],
  ["Fee: £900", { fee_amount_cents: 90_000, deposit_amount_cents: 32_500, fee_currency: "GBP" }],
  [
    "Deposit: €325\nSet length: 50 min",
    { fee_amount_cents: 65_000, deposit_amount_cents: 32_500, fee_currency: "GBP" },
  ],
])("has a booking take over %j without mixing two currencies", async (text, booked) => {
  const client = signIn();
  const { world, get, post } = client;
  const paper = await addFile(client, "Euro contract.txt", text, "contract");
  const { id, booking, booking_differences } = (await get(paper)).data;
  const fields = booking_differences.map(({ field }: { field: string }) => field);
  // expected_version has to come from the booking just shown, or the route answers 409.
  const sent = { talent_booking_id: 4, source: "paper", paper_id: id, fields, expected_version: booking.version };
  expect((await post("event/101/paperwork/booking-values", sent)).status).toBe(200);
  expect(artists(world).find("4")).toMatchObject(booked);
});
