import { Refusal } from "../answers.ts";
import { nameOf } from "../names.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import type { Audience, Recipient } from "./audiences.ts";

export type Channel = "email" | "sms";
export type Purpose = "marketing" | "service";
export type CampaignStatus = "draft" | "scheduled" | "sending" | "sent" | "failed";

export const BLANK_CAMPAIGN = {
  channel: "email" as Channel,
  purpose: "marketing" as Purpose,
  name: "",
  event_id: null as string | null,
  subject: "",
  preheader: "",
  body: "",
  sms_body: "",
  design_document: null as object | null,
  design_id: null as string | null,
  audience: { type: "" } as Audience,
};

/** Every e-mail and text to fans, whether written in the hub, on the previous page or by an automation. */
export type CampaignRow = typeof BLANK_CAMPAIGN & {
  id: string;
  brandId: string;
  status: CampaignStatus;
  origin: "manual" | "automation" | "classic";
  version: number;
  /** Users' ids, and moments in milliseconds. */
  createdBy?: string;
  updatedBy?: string;
  approvedBy?: string;
  createdAt: number;
  updatedAt: number;
  scheduledAt?: number;
  sentAt?: number;
  failureReason?: string;
  automationId?: string;
  suggestionId?: string;
  replyTo?: string;
  /** Who got it, for the previous page's list of recipients. */
  reached?: Recipient[];
  stats?: { recipients: number; delivered: number; opened?: number };
  history: { status: CampaignStatus; at: number; userId?: string }[];
};

export const campaigns = table<CampaignRow>();

export function createCampaign(world: World, values: Partial<CampaignRow> & { brandId: string }): CampaignRow {
  const now = +world.now();
  const start = { status: "draft", origin: "manual", version: 1, createdAt: now, updatedAt: now } as const;
  return campaigns(world).create({ ...BLANK_CAMPAIGN, ...start, updatedBy: values.createdBy, history: [], ...values });
}

const USUAL_SETTINGS = {
  version: 1,
  quiet_hours_start: "21:00",
  quiet_hours_end: "08:00",
  weekly_marketing_limit: 3 as number | null,
  orin_planning_enabled: true,
  default_design_id: null as string | null,
};

const settings = table<typeof USUAL_SETTINGS & { id: string }>();

/** The brand's own row: change it in place. */
export const settingsOf = (world: World, id: string) =>
  settings(world).find(id) ?? settings(world).add({ id, ...USUAL_SETTINGS });

export function actorOf(world: World, userId: string | undefined) {
  const user = world.users.find(userId);
  return user ? { name: nameOf(user) } : null;
}

export function eventRefOf(world: World, eventId: string | null | undefined) {
  const event = world.events.find(eventId ?? undefined);
  return event ? { id: event.id, name: event.displayName, timezone: event.timezone } : null;
}

/** As rows are kept: the pages name an event or a series by its number. */
export const textIdOf = (id: string | number | null | undefined): string | null => (id ? String(id) : null);

/** A brand writes only about its own events. */
export function refuseForeignEvent(world: World, brandId: string, eventId: string | null | undefined): void {
  if (eventId && world.events.find(eventId)?.ownerId !== brandId)
    throw new Refusal(422, "Validation failed", { fields: { event_id: "Choose one of this brand's events." } });
}
