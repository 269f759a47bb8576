import type { Api } from "../api.ts";
import { sendFile } from "../files.ts";
import { drawTickets } from "../orders/ticket-pdf.ts";
import { eventFor } from "../rights.ts";
import type { Item } from "../sales/records.ts";
import { ticketTypes } from "./inventory.ts";

/** No door admits its code. */
const SAMPLE: Omit<Item, "typeId"> = {
  id: "SAMPLE",
  orderId: "",
  status: "valid",
  price: 2500,
  discount: 0,
  fee: 0,
  refunded: 0,
  holder: { firstName: "Alex", lastName: "Morgan", email: "alex@example.com" },
};

export function addTicketDesignRoutes({ app, world }: Api): void {
  app.get("/api/events/:eventId/ticket-designs/preview", async (c) => {
    const event = eventFor(c, "event.manage");
    const [type] = ticketTypes(world).all(({ eventId }) => eventId === event.id);
    const pdf = await drawTickets(world, event, [{ ...SAMPLE, typeId: type?.id ?? "" }]);
    return sendFile(c, new File([Buffer.from(pdf)], "ticket-preview.pdf", { type: "application/pdf" }));
  });
}
