// What is agreed with an act's team before the show, and what has to be hired or bought for it.
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { dealsOf } from "./seed-deals.ts";

interface Section {
  id: number;
  section_key: string;
  /** "not_started", "requested", "received", "needs_changes" or "confirmed". */
  status: string;
  fields: Record<string, string>;
  /** What Orin has filled in, and nobody has accepted yet. */
  orin_fields: Record<string, string>;
  skipped: boolean;
  due_date: string | null;
  version: number;
}

interface Person {
  id: number;
  name: string;
  role: string;
  dietary: string;
  version: number;
}

interface Allowance {
  /** "guests", "rooms", "nights", "meals" or "drinks". */
  kind: string;
  /** Null for no limit. */
  quantity: number | null;
  source: string;
  version: number;
}

export const advanceFields = {
  talent_booking_id: 0,
  /** When the team of the event signed it off. */
  signed_off_at: noText,
  sections: [] as Section[],
  party: [] as Person[],
  allowances: [] as Allowance[],
};

const SECTIONS = ["travel_party", "accommodation", "schedule", "technical", "hospitality", "guest_list"];

export const advances = workspaceTable(advanceFields, (world) =>
  dealsOf(world)
    .filter(({ has }) => has("signed"))
    .map(({ actId, eventId, name, party, has }) => ({
      id: actId,
      eventId,
      talent_booking_id: Number(actId),
      sections: SECTIONS.map((section_key, at) => ({
        id: Number(actId) * 100 + at,
        section_key,
        status: has("paid") ? "confirmed" : at < 2 ? "received" : "requested",
        fields: Object.fromEntries(section_key === "travel_party" ? [["party_size", String(party)]] : []),
        orin_fields: {},
        skipped: false,
        due_date: null,
        version: 1,
      })),
      party: Array.from({ length: party }, (_, at) => ({
        id: Number(actId) * 100 + at,
        name: at ? `${name}, ${at + 1}` : name,
        role: at ? "Musician" : "Tour manager",
        dietary: at % 4 === 1 ? "Vegetarian" : "",
        version: 1,
      })),
      allowances: [
        { kind: "guests", quantity: 4, source: "offer", version: 1 },
        { kind: "rooms", quantity: Math.ceil(party / 2), source: "offer", version: 1 },
        { kind: "meals", quantity: party, source: "orin", version: 1 },
      ],
    })),
);

export const hireNeedFields = {
  /** "production", "backline" or "hospitality". */
  list: "production",
  name: "",
  quantity: 1,
  category: noText,
  /** None for the whole site. */
  talent_booking_id: noNumber,
  stage_id: noNumber,
  days: [] as string[],
  /** Acts that play one after the other use the same one. */
  shared: true,
};

/** What an act or a stage needs. The lists show what that comes to on the busiest day. */
export const hireNeeds = workspaceTable(hireNeedFields, (world) =>
  dealsOf(world)
    .filter(({ eventId, has }) => eventId === "101" && has("signed"))
    .flatMap(({ actId, eventId, party, balanceDue }) =>
      [
        { list: "backline", name: "Monitor wedge", quantity: party + 1, category: "Sound" },
        { list: "backline", name: "Drum riser", quantity: 1, category: "Staging" },
        { list: "hospitality", name: "Towel", quantity: party, category: "Dressing room", shared: false },
      ].map((need, at) => ({
        ...need,
        id: `${actId}${at}`,
        eventId,
        talent_booking_id: Number(actId),
        days: [balanceDue],
      })),
    ),
);
