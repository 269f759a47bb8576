/*
 * Follows a sponsor's logo from the upload, through the tie to a ticket type, to the pictures
 * embedded in the drawn PDF.
 */
import { PDFDocument, PDFName, type PDFDict } from "pdf-lib";
import QRCode from "qrcode";
import { expect, test } from "vitest";
import { drawTickets } from "../orders/ticket-pdf.ts";
import { salesOf } from "../sales/ledger.ts";
import { signIn } from "../test-client.ts";

test("a sponsor's logo is on the PDF of the type that it is tied to, while the sponsor is neither hidden nor lost", async () => {
  const { app, world, ...api } = signIn();
  const { body: form } = await api.post("uploads", { filename: "logo.png" });
  const body = new FormData();
  body.append("key", form.key);
  body.append("signature", form.signature);
  // The picture is a real PNG, made by the QR code library, because it has to be embedded in the
  // PDF later.
  body.append("file", new File([new Uint8Array(await QRCode.toBuffer("logo"))], "logo.png", { type: "image/png" }));
  await app.request(form.url, { method: "POST", body });
  const base = "events/101/sponsor-showcase";
  const { id } = (await api.post(`${base}/sponsors`, { sponsor_name: "Acme", logo_url: form.dest })).data;
  await api.put(`${base}/ticket-types/203`, { sponsor_ids: [id] });

  const sold = salesOf(world, "101").orders.flatMap(({ tickets }) => tickets);
  async function pictureCounts() {
    // One ticket of each type gives two pages in this order; type 202 has no sponsor and serves as
    // the comparison.
    const tickets = ["202", "203"].map((type) => sold.find(({ typeId }) => typeId === type)!);
    const pdf = await PDFDocument.load(await drawTickets(world, world.events.find("101")!, tickets));
    // Counts the XObjects among each page's resources, where PDF keeps embedded images.
    return pdf.getPages().map(({ node }) => (node.Resources()!.lookup(PDFName.of("XObject")) as PDFDict).keys().length);
  }
  expect(await pictureCounts()).toEqual([1, 2]);
  // Confirming between the two refusals shows that the logo comes back, and that "declined"
  // removes it by itself.
  for (const [status, count] of Object.entries({ hidden: 1, confirmed: 2, declined: 1 })) {
    await api.patch(`${base}/sponsors/${id}`, { status });
    expect(await pictureCounts()).toEqual([1, count]);
  }
});
