/** What the assistant writes about on an event's way. */
const EVENT_MILESTONES = [
  "announce",
  "on_sale_soon",
  "low_tickets",
  "ticket_type_sold_out",
  "event_sold_out",
  "last_chance",
  "today",
  "thank_you",
] as const;

export const eventMilestoneKind = (value: unknown): (typeof EVENT_MILESTONES)[number] | "other" =>
  EVENT_MILESTONES.find((kind) => kind === value) ?? "other";
