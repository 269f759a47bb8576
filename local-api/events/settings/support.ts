/*
 * Reads and saves the two support addresses of an event. Both routes answer through the same
 * function, so a save returns what a later read would. An event that has never saved any reads as
 * two nulls.
 */
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { readAttributes, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { table } from "../../table.ts";

type Contacts = Record<"internalSupportEmail" | "externalSupportEmail", string | null>;

/** By the event's id. */
export const supportContacts = table<Contacts & { id: string }>();

/**
 * An empty or null address passes, which is how a contact is cleared.
 */
const problemOf = (address: string | null) => !!address && !isValidEmail(address) && "Not an email address";

export function addSupportContactRoutes({ app, world }: Api): void {
  const path = "/api/events/:eventId/support";
  function infoOf(eventId: string) {
    const { internalSupportEmail = null, externalSupportEmail = null } = supportContacts(world).find(eventId) ?? {};
    // One address of its own is enough to stop an event from using the brand's contacts; the other
    // then stays empty.
    const useBrandContacts = !internalSupportEmail && !externalSupportEmail;
    return { data: { useBrandContacts, internalSupportEmail, externalSupportEmail } };
  }

  app.get(path, (c) => c.json(infoOf(eventFor(c, "event.contacts").id)));

  app.put(path, async (c) => {
    const { id } = eventFor(c, "event.contacts");
    const { internalSupportEmail, externalSupportEmail } = await readAttributes<Contacts>(c);
    refuseFields({
      internalSupportEmail: problemOf(internalSupportEmail),
      externalSupportEmail: problemOf(externalSupportEmail),
    });
    // Both addresses are written together, so a caller who changes one has to send the other as
    // well.
    supportContacts(world).add({ id, internalSupportEmail, externalSupportEmail });
    return c.json(infoOf(id));
  });
}
