/*
 * Serves a brand's messaging settings and the life of its text number, from the request through
 * provisioning and registration to approval or removal. Settings are read and edited on the one
 * row that settingsOf keeps per brand, with a version number to catch competing edits. A sender
 * row is added by the POST route and then moved on by timers on the world's clock, unless staff
 * approve it sooner. The sender routes answer with senderOf, which lays that row over the general
 * offer.
 */
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, SECOND } from "../clock.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { settingsOf } from "./records.ts";

/** The numbers in stock. Ireland's have run out, so a request for one fails. */
const NUMBERS: Record<string, string | undefined> = {
  GB: "+447700900310",
  US: "+12025550143",
  CA: "+16135550178",
  IE: undefined,
};
/**
 * Object.keys also counts a key whose value is undefined, so IE is offered here, passes the
 * country check and fails only in provision.
 */
const OFFER = {
  supported_countries: Object.keys(NUMBERS),
  registration_countries: ["US", "CA"],
  monthly_fee_cents: 500,
  per_segment_cents: 4,
  currency: "GBP",
  service_texts_available: true,
};

interface SenderRow {
  /** The brand's. */
  id: string;
  /**
   * GB goes from "provisioning" straight to "active", US and CA pass through
   * "pending_registration", and IE ends at "failed". "none" is no stored status: senderOf shows it
   * for a brand without a row.
   */
  status: "provisioning" | "pending_registration" | "active" | "failed";
  country: string;
  contact_email?: string;
  phone_number?: string;
  activated_at?: string;
  /**
   * Apart from status on purpose: the seeded sender is active without it, and
   * canSendMarketingTexts looks at this field alone.
   */
  marketing_approved?: boolean;
}

/** Northlight's number was set by hand, before numbers were registered for marketing. */
const senders = table<SenderRow>(() => [
  { id: "11", status: "active", country: "GB", phone_number: "+447700900311", activated_at: "2025-03-03 09:00:00" },
]);

/**
 * The row is spread last, so its status replaces "none". Spreading undefined adds nothing, which
 * leaves a brand without a row with the offer and "none".
 */
export const senderOf = (world: World, brandId: string) => ({
  ...OFFER,
  status: "none",
  ...senders(world).find(brandId),
});

export const canSendMarketingTexts = (world: World, brandId: string): boolean =>
  !!senders(world).find(brandId)?.marketing_approved;

function approve(world: World, sender: SenderRow): void {
  // A sender that was already active keeps its first moment of activation.
  sender.activated_at ??= toApiTime(world.now());
  Object.assign(sender, { status: "active", marketing_approved: true });
  const text = `${sender.phone_number} can now send marketing texts.`;
  if (sender.contact_email)
    sendMessage(world, { to: sender.contact_email, subject: "Your text number is ready", text });
}

function provision(world: World, sender: SenderRow): void {
  // Remembers the status at the time of the call and runs the step only if this very row is still
  // stored with that status. Comparing the object and not just the id matters when a brand removes
  // its number and asks again: the new row has the same id, and the old timer must leave it alone.
  const later = (wait: number, step: () => void) => {
    const { status } = sender;
    world.clock.after(wait, () => senders(world).find(sender.id) === sender && sender.status === status && step());
  };
  later(3 * SECOND, () => {
    sender.phone_number = NUMBERS[sender.country];
    if (!sender.phone_number) sender.status = "failed";
    else if (!OFFER.registration_countries.includes(sender.country)) approve(world, sender);
    else {
      // Has to be set before the next call of later, which remembers the current status. The other
      // way round it would remember "provisioning", and the approval two days on would never run.
      sender.status = "pending_registration";
      later(2 * DAY, () => approve(world, sender));
    }
  });
}

export function addMessagingSettingsRoutes({ app, world }: Api): void {
  const base = "/api/brands/:brandId/messaging";

  app.get(`${base}/settings`, (c) => c.json({ data: settingsOf(world, brandFor(c, "brand.messaging").id) }));

  app.patch(`${base}/settings`, async (c) => {
    const settings = settingsOf(world, brandFor(c, "brand.messaging").id);
    const sent = await readAttributes(c);
    // Two digits on both sides: "08:00" and "23:59" pass, "8:00" and "24:00" don't.
    const isTime = (value: unknown) => typeof value === "string" && /^([01]\d|2[0-3]):[0-5]\d$/.test(value);
    const rules: Record<string, (value: unknown) => boolean> = {
      quiet_hours_start: isTime,
      quiet_hours_end: isTime,
      // null and 1 pass; 0, 2.5 and the text "3" don't.
      weekly_marketing_limit: (value) => value === null || (Number.isInteger(value) && Number(value) > 0),
      orin_planning_enabled: (value) => typeof value === "boolean",
    };
    // Names without a rule are dropped silently, so default_design_id can't be changed here.
    const changes = Object.entries(sent).filter(([name]) => Object.hasOwn(rules, name));
    // Nothing in this callback awaits, so no other request can change the row between the version
    // check and the write.
    const data = oncePerRequestKey(c, world, () => {
      // With the row at version 1, the first edit that sends 1 is saved and leaves 2; a second
      // that sends 1 gets a 409 with the current settings. Leaving the version out is refused
      // likewise.
      if (sent.version !== settings.version)
        throw new Refusal(409, "Somebody else has changed this", { data: settings });
      refuseFields(
        Object.fromEntries(changes.map(([name, value]) => [name, !rules[name]?.(value) && "Not a valid value"])),
      );
      // The row is changed in place, but a copy is returned, which later edits don't touch.
      return { ...Object.assign(settings, Object.fromEntries(changes), { version: settings.version + 1 }) };
    });
    return c.json({ data });
  });

  app.get(`${base}/sms-sender`, (c) => c.json({ data: senderOf(world, brandFor(c, "brand.messaging").id) }));

  app.post(`${base}/sms-sender`, async (c) => {
    const { id } = brandFor(c, "brand.manage");
    const { country = "", business_name, contact_email } = await readAttributes<Record<string, string | undefined>>(c);
    // One row per brand, and a failed one counts too: it has to be deleted before the brand can
    // ask again.
    oncePerRequestKey(c, world, () => {
      if (senders(world).find(id)) throw new Refusal(422, "This brand has already asked for a text number.");
      refuseFields({
        country: !OFFER.supported_countries.includes(country) && "There are no numbers in this country",
        business_name: !business_name?.trim() && "Required",
        contact_email: !contact_email?.includes("@") && "Enter a valid email address.",
      });
      provision(world, senders(world).add({ id, status: "provisioning", country, contact_email }));
    });
    return c.json({ data: senderOf(world, id) }, 201);
  });

  // Both steps do the same. The number must exist first, so a sender that is provisioning or has
  // failed is refused, and repeating a step sends no second e-mail.
  app.post(`${base}/sms-sender/:step{mark-registered|approve-marketing}`, (c) => {
    const { id } = brandFor(c, "brand.manage");
    userFor(c, "staff");
    const sender = senders(world).find(id);
    if (!sender?.phone_number) throw new Refusal(422, "This brand has no number to approve.");
    if (!sender.marketing_approved) approve(world, sender);
    return c.json({ data: senderOf(world, id) });
  });

  app.delete(`${base}/sms-sender`, (c) => {
    const { id } = brandFor(c, "brand.manage");
    // Timers still waiting for this row find it gone and do nothing.
    senders(world).remove(id);
    return c.json({ data: senderOf(world, id) });
  });
}
