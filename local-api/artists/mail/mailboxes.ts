// The mailboxes that Orin reads. The platform's support team connects them.
import type { Api } from "../../api.ts";
import { MINUTE } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";

/**
 * Holds the mailboxes connected to each brand and answers two questions from one filter by brand:
 * whether a brand has a mailbox in use, and which ones it has. Nothing here adds or changes a
 * mailbox.
 */
interface Mailbox {
  id: string;
  brandId: string;
  provider: string;
  status: string;
  email_address: string;
  recall_calendar_state: { state: string } | null;
}

const mailboxes = table<Mailbox>(() => [
  {
    id: "1",
    brandId: "10",
    provider: "google",
    status: "active",
    email_address: "bookings@lanternhall.example",
    recall_calendar_state: { state: "connected" },
  },
  {
    id: "2",
    brandId: "10",
    provider: "microsoft",
    status: "paused",
    email_address: "production@lanternhall.example",
    recall_calendar_state: null,
  },
]);

const ofBrand = (world: World, id: string) => mailboxes(world).all(({ brandId }) => brandId === id);

/**
 * A paused mailbox doesn't count, and a brand without mailboxes gives false. Brand "10" gives true
 * thanks to its first one.
 */
export const hasMailbox = (world: World, brandId: string): boolean =>
  ofBrand(world, brandId).some(({ status }) => status === "active");

/**
 * The time of the last sync is worked out for each request as four minutes before the world's
 * present, so it never grows old. `brandId` is taken out of each row before it is sent.
 */
export function addMailboxRoutes({ app, world }: Api): void {
  app.get("/api/brand/:brandId/mailbox-connections", (c) =>
    c.json({
      data: ofBrand(world, brandFor(c, "brand.view").id).map(({ brandId: _, ...mailbox }) => ({
        ...mailbox,
        display_name: null,
        last_synced_at: toIso(+world.now() - 4 * MINUTE),
      })),
    }),
  );
}
