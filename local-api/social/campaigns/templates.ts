/*
 * Keeps a table of message texts for reuse, seeded with four for one brand. The placeholders in
 * the bodies are ones that a campaign fills in for each fan when it sends.
 */
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";

/** A message that is kept to be sent again. */
interface DmTemplateRow {
  id: string;
  brandId: string;
  platform: string;
  name: string;
  body: string;
  template_type: string;
  variables: string[];
  is_active: boolean;
  /**
   * Raised by one whenever a campaign is created that names this template.
   */
  usage_count: number;
  created_by_customer_id: number;
  created_at: string;
  updated_at: string;
}

const SEEDED: [type: string, name: string, body: string][] = [
  ["early_bird", "First to know", "Hi {first_name}, tickets for {event_name} are out, and you're first: {link}"],
  ["last_chance", "The last tickets", "Hi {first_name}, only a few tickets are left for {event_name}: {link}"],
  ["vip", "A place for our regulars", "Hi {first_name}, we've kept you a place at {event_name}: {link}"],
  ["group_discount", "Come as a group", "Hi {first_name}, bring three friends to {event_name} and one is free: {link}"],
];

/**
 * The place in the list sets the rest: ids run from 1 to 4 and the use counts down from 4 to 1.
 * The first three are active and the fourth isn't, so both cases are there from the start.
 */
export const dmTemplates = table<DmTemplateRow>((world) =>
  SEEDED.map(([template_type, name, body], place) => ({
    id: String(place + 1),
    brandId: "10",
    platform: "instagram",
    name,
    body,
    template_type,
    variables: ["first_name", "event_name", "link"],
    is_active: place < 3,
    usage_count: 4 - place,
    created_by_customer_id: Number(USERS.owner.id),
    created_at: toApiTime(world.startedAt),
    updated_at: toApiTime(world.startedAt),
  })),
);
