/*
 * Checks which design a ticket type ends up with, and what a drawn design looks like as a PDF. The
 * first test changes choices through the API and asks designOf after each step, so its steps build
 * on one another. The second uploads a real font, names it in the brand's guidelines and loads the
 * finished PDF again to inspect it.
 */
import { readFile } from "node:fs/promises";
import { PDFDocument } from "pdf-lib";
import { expect, test } from "vitest";
import { guidelinesOf } from "../../brands/guidelines.ts";
import { drawTickets } from "../../orders/ticket-pdf.ts";
import { salesOf } from "../../sales/ledger.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { designOf, type Design } from "./designs.ts";

test("a type's design goes before its event's, and that before the brand's; a deleted one counts no more", async () => {
  const api = signIn();
  const create = async (name: string, makeDefault = false) =>
    (await api.post("brands/10/ticket-designs", { name, starter: "clean", makeDefault })).data.id as string;
  const [own] = [await create("Own"), await create("Usual", true)];
  // Type 202 never gets a choice of its own, so it shows the event's or the brand's design, while
  // 203 shows its own until that is deleted.
  const used = () => ["202", "203"].map((typeId) => designOf(api.world, api.world.events.find("101")!, typeId)?.name);
  await api.put("events/101/ticket-designs", { ticket_types: [{ id: "203", design_id: own }] });
  expect(used()).toEqual(["Usual", "Own"]);
  await api.put("events/101/ticket-designs", { design_id: "1" });
  expect(used()).toEqual(["House style", "Own"]);
  await api.delete(`brands/10/ticket-designs/${own}`);
  expect(used()).toEqual(["House style", "House style"]);

  expect((await api.put("events/105/ticket-designs", { design_id: "1" })).status).toBe(404);
  expect((await api.as(USERS.stats).get("brands/10/ticket-designs")).status).toBe(403);
});

test("a design is drawn in the brand's own font, and runs on to a second page when it is too long", async () => {
  const { world, app, post } = signIn();
  const { body: form } = await post("uploads", { filename: "own.woff" });
  const font = await readFile("node_modules/@fontsource/open-sans/files/open-sans-latin-400-normal.woff");
  const body = new FormData();
  for (const [name, value] of Object.entries({
    key: form.key,
    signature: form.signature,
    file: new File([font], "own.woff"),
  }))
    body.append(name, value);
  await app.request(form.url, { method: "POST", body });
  guidelinesOf(world, "10").typography.push({ name: "Own", use: "body", url: form.dest, licence_confirmed: true });

  // 150 mm is about 425 points, so an A4 page has room for one gap and not for two; the ticket
  // follows the second gap.
  const gap = { id: "gap", type: "space", data: { height: 150 } } as const;
  const design: Design = {
    settings: { fontFamily: "brand:own" },
    blocks: [gap, gap, { id: "ticket", type: "ticket", data: {} }],
  };
  const tickets = salesOf(world, "101").orders[0]!.tickets.slice(0, 1);
  const pdf = await PDFDocument.load(await drawTickets(world, world.events.find("101")!, tickets, () => design));
  expect(pdf.getPageCount()).toBe(2);
  // Without object streams the font's dictionary stays readable in the bytes. The Helvetica that
  // stands in for an unreadable font would bring no font file.
  expect(Buffer.from(await pdf.save({ useObjectStreams: false })).includes("/FontFile")).toBe(true);
});
