/*
 * Checks how papers are read, first line by line with `factsIn` and then through the routes of a
 * signed-in test client. Uploads are read by the world's clock, so a test has to advance it by at
 * least four seconds before it looks for a result. The later tests follow what a reading leads to,
 * such as proposals, conflicts and filings, and what different roles get to see of it.
 */
import { expect, it } from "vitest";
import { SECOND } from "../clock.ts";
import { textOf } from "../events/faq-documents.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { openProposals } from "../workspace/proposals.ts";
import { artists } from "./artists.ts";
import { documentFilings } from "./documents.ts";
import { factsIn } from "./paper-reader.ts";

// "€ 2.400,00" must come out as 2400, with the point for thousands and the comma for decimals,
// while "£1,499.60" has them the other way round.
it.each([
  ["Fee: £1,499.60", "amount", "fee", { amount: 1499.6, currency: "GBP" }],
  ["Fee: € 2.400,00", "amount", "fee", { amount: 2400, currency: "EUR" }],
  ["Guarantee: JPY 50,000", "amount", "fee", { amount: 50000, currency: "JPY" }],
  ["Balance due 3 June 2027", "deadline", "balance", { date: "2027-06-03" }],
  ["Show date: 2027-06-12", "date", "performance_date", { date: "2027-06-12" }],
  ["- 4 × towels", "requirement", null, { item: "towels", quantity: 4 }],
  ["Accommodation: two twin rooms", "requirement", "accommodation", { description: "two twin rooms" }],
  ["Exclusivity: nothing within 40 km for 60 days", "risk_flag", null, { radiusKm: 40, durationDays: 60 }],
])("reads %j", (line, entity_type, entity_key, entity_value) => {
  expect(factsIn(line)).toContainEqual(expect.objectContaining({ entity_type, entity_key }));
  expect(factsIn(line).find((fact) => fact.entity_type === entity_type)?.entity_value).toMatchObject(entity_value);
});

const upload = (name: string, text: string) => {
  const form = new FormData();
  form.append("file", new File([text], name));
  form.append("event_id", "101");
  return form;
};

it("proposes the act that a file names, and books it with what the file says", async () => {
  const { world, post } = signIn();
  const paper = "Artist: Glass Lanterns\nPerformance date: 2026-01-30\nFee: £1,200\nDeposit: £600, due 2027-01-02";
  const { data } = await post("brand/10/documents/upload", upload("Lanterns contract.txt", paper));
  // One second past the last step of the reading, which enters the facts and calls the readers.
  world.clock.advance(5 * SECOND);
  const [found] = openProposals(world, "101").filter(({ title }) => title === "Add Glass Lanterns to your artists");
  expect(found!.summary).toMatch(/the document says: a fee of £1,200.00\.$/);
  expect((await post(`event/101/today/proposals/${found!.id}/approve`, { expected_version: 1 })).status).toBe(200);
  const [act] = artists(world).all(({ display_name }) => display_name === "Glass Lanterns");
  // £1,200 and £600 come back in cents. The paper's performance date, 2026-01-30, isn't taken
  // over: the act is expected without one.
  expect(act).toMatchObject({
    fee_amount_cents: 120_000,
    deposit_amount_cents: 60_000,
    deposit_due_date: "2027-01-02",
    performance_date: null,
  });
  // The upload named no act, so this filing has to come from approving the proposal.
  const [filed] = documentFilings(world).all(({ document_id }) => document_id === data.id);
  expect(filed).toMatchObject({ subject_kind: "artist", subject_ref: act!.id });
});

it("reads an uploaded file by the clock, and asks where an act's contracts name different fees", async () => {
  const { world, get, post, patch } = signIn();
  const open = async () =>
    (await get("event/101/field-conflicts")).data.filter((row: { entity_id: number }) => row.entity_id === 4);
  const ids: number[] = [];
  for (const fee of [650, 700]) {
    const { data } = await post("brand/10/documents/upload", upload(`Mira contract ${fee}.txt`, `Fee: £${fee}`));
    // "Fee: £650" has nine characters, but £ takes two bytes in UTF-8, which makes ten.
    expect(data).toMatchObject({ status: "pending", size_bytes: 10 });
    // Both contracts are filed with act 4 before the clock moves, so the comparison at the fourth
    // second has an act to compare them for.
    await post("event/101/document-subjects", { document_id: data.id, subject_kind: "artist", subject_ref: "4" });
    ids.push(data.id);
  }
  world.clock.advance(4 * SECOND);
  expect((await get(`brand/10/documents/${ids[1]}`)).data).toMatchObject({
    status: "analyzed",
    ai_document_type: "contract",
    ai_summary: "Contract: fee 700 GBP.",
  });
  const [conflict, ...more] = await open();
  expect(more).toEqual([]);
  expect(conflict.candidates.map(({ value }: { value: { amount: number } }) => value.amount)).toEqual([650, 700]);
  const filing = (await get("event/101/document-subjects")).data.at(-1);
  // With one of the two contracts archived, only one fee is left and the conflict must close.
  await patch(`event/101/document-subjects/${filing.id}`, { archived: true });
  expect(await open()).toEqual([]);
});

it("fails at a broken file, and takes none from somebody outside the workspace", async () => {
  const { world, get, post, as } = signIn();
  // The text isn't a real .docx, so `readableText` gives undefined. The upload is still accepted;
  // only the reading fails.
  const { data } = await post("brand/10/documents/upload", upload("Scan.docx", "no document"));
  world.clock.advance(4 * SECOND);
  expect((await get(`event/101/documents/${data.id}`)).data.status).toBe("failed");
  // 403 and not 404: the event does belong to brand 10, so it is the promoter's rights that fall
  // short.
  const refused = await as(USERS.promoter).post("brand/10/documents/upload", upload("a.txt", ""));
  expect(refused.status).toBe(403);
});

it("gives out a seeded document as a file that says what was read in it", async () => {
  const { app, get } = signIn();
  const papers: { title: string; download_url: string }[] = (await get("event/101/documents")).data;
  const { title, download_url } = papers.find((paper) => paper.title === "Juniper Vale contract.pdf")!;
  const answer = await app.request(download_url);
  // Goes full circle: the route makes a PDF from the seeded text, and `textOf` has to get that
  // text back out of it.
  const text = await textOf(new File([await answer.arrayBuffer()], title));
  expect(factsIn(text)[0]!.entity_value).toMatchObject({ amount: 1800, currency: "GBP" });
});

it("gives those who may see neither readings nor money a contract's name alone", async () => {
  const owner = signIn();
  const crew = owner.as(USERS.crew);
  const contractOf = async ({ get }: Pick<typeof owner, "get">) =>
    (await get("event/101/documents")).data.find(
      ({ title }: { title: string }) => title === "Mira Solberg contract.pdf",
    );
  const seen = await contractOf(owner);
  expect(seen).toMatchObject({ ai_summary: expect.stringContaining("650 GBP"), download_url: expect.any(String) });
  // Built from the owner's row, so the crew's must be the same in all other fields.
  const hidden = { ...seen, ai_summary: null, preview_url: null, download_url: null };
  expect(await contractOf(crew)).toEqual(hidden);
  expect((await crew.get(`brand/10/documents/${seen.id}`)).data).toEqual(hidden);
  expect((await owner.as(USERS.promoter).get(`brand/10/documents/${seen.id}`)).status).toBe(403);
  expect((await crew.get("event/101/extracted-data")).data).toEqual([]);

  const filings: { id: number; document_id: number }[] = (await crew.get("event/101/document-subjects")).data;
  const filing = filings.find(({ document_id }) => document_id === seen.id)!;
  const moved = await crew.patch(`event/101/document-subjects/${filing.id}`, { section_key: "catering" });
  // The contract is asked for again to show that the refused move changed nothing: filed under
  // "catering" it would no longer count as financial.
  expect([moved.status, await contractOf(crew)]).toEqual([403, hidden]);
});
