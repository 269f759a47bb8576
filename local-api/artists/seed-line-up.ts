// Who plays where and when: a night on four stages at event 101, and a festival of three days at event 108.
import { DAY, HOUR } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * The ids are text here, but the slots below name stages by number, and the keys of FESTIVAL are
 * the ids of event 108's stages. A stage that gets another id has to change in those places too.
 */
export const SEEDED_STAGES = [
  { id: "1", eventId: "101", name: "Main Hall", capacity: 520, color: "#8b8ff0" },
  { id: "2", eventId: "101", name: "Quay Room", capacity: 140, color: "#38b6a8" },
  { id: "3", eventId: "101", name: "Balcony Bar", capacity: 80, color: "#e8b931" },
  { id: "4", eventId: "101", name: "Boiler Room", capacity: 90, color: "#f0894b" },
  { id: "11", eventId: "108", name: "Lakeside", capacity: 4500, color: "#5b9bf3" },
  { id: "12", eventId: "108", name: "Orchard", capacity: 1800, color: "#6cbf5f" },
  { id: "13", eventId: "108", name: "Hay Barn", capacity: 600, color: "#e8b931" },
  { id: "14", eventId: "108", name: "Embers", capacity: 900, color: "#e86a8a" },
];

/**
 * Reads a list such as "4 Monitor wedge, 3 DI box". A comma followed by a space ends an item, so
 * no item may contain one.
 */
const needs = (text: string) =>
  text.split(", ").map((need) => {
    // The first word is the count and the rest is the name: "5 Monitor wedge" gives 5 and "Monitor
    // wedge". Without a leading number the quantity would be NaN.
    const [quantity, ...item] = need.split(" ");
    return { quantity: Number(quantity), item: item.join(" ") };
  });
/**
 * The keys are the acts' own field names, so a rider can be spread straight into an act.
 */
const rider = (technical: string, hospitality: string) => ({
  technical_requirements: needs(technical),
  hospitality_rider: needs(hospitality),
});

/** What acts of a kind ask for. */
const RIDERS: Record<string, ReturnType<typeof rider>> = {
  "Live band": rider("2 Guitar amplifier, 1 Bass amplifier, 1 Drum riser, 5 Monitor wedge", "6 Towel, 24 Still water"),
  Folk: rider("4 Monitor wedge, 3 DI box", "4 Towel, 12 Still water"),
  "Singer-songwriter": rider("1 Guitar amplifier, 2 Monitor wedge, 1 DI box", "2 Towel, 6 Still water"),
  "DJ set": rider("3 Media player, 1 DJ mixer, 2 Monitor wedge", "2 Towel, 6 Still water"),
  Choir: rider("6 Vocal microphone, 4 Monitor wedge", "14 Still water"),
};

/**
 * The ids are those that TERMS in seed-deals.ts and WINTER_SLOTS refer to. Act 1 has its needs
 * written out, as the comma in "Bass amplifier, 8 × 10" would split the item in two.
 */
const WINTER_ACTS = [
  {
    id: "1",
    display_name: "Orchid & Iron",
    performance_type: "Live band",
    technical_requirements: [
      { quantity: 1, item: "Bass amplifier, 8 × 10" },
      { quantity: 4, item: "Vocal microphone" },
      { quantity: 2, item: "Drum mat" },
    ],
    hospitality_rider: [{ quantity: 8, item: "Black towel" }],
  },
  { id: "2", display_name: "Juniper Vale", performance_type: "Live band", ...RIDERS["Live band"] },
  { id: "3", display_name: "The Saltmarsh Choir", performance_type: "Choir", ...RIDERS.Choir },
  { id: "4", display_name: "Mira Solberg", performance_type: "Singer-songwriter" },
  { id: "5", display_name: "Tin Harbour", performance_type: "Live band" },
  { id: "6", display_name: "DJ Marigold", performance_type: "DJ set" },
];

/** Five acts a day on each stage, the biggest last. */
const FESTIVAL: Record<string, { type: string; hours: number[]; days: string[] }> = {
  11: {
    type: "Live band",
    hours: [13, 15, 17, 19.5, 22],
    days: [
      "Paper Lions, Coastal Drift, Ivy Arcade, The Long Weekenders, Halcyon Parade",
      "Glasshouse, Northbound Ferry, The Marble Arms, Sable & Finch, Violet Hours",
      "Tall Ships Waiting, Cinder Lane, The Postcards, Ember Sisters, The Velvet Foxes",
    ],
  },
  12: {
    type: "Folk",
    hours: [12.5, 14, 16, 18.5, 20.5],
    days: [
      "Hedgerow, The Fell Runners, Annis Birch, Oxbow Lake, The Drystone Four",
      "Wren Calder, Peat Smoke, Marrow & Thyme, The Tarn Sessions, Rowan Ashby",
      "Sheepfold, Isla Merrin, The Packhorse Band, Low Water, Hollow Oak",
    ],
  },
  13: {
    type: "Singer-songwriter",
    hours: [13, 14.5, 16, 17.5, 19],
    days: [
      "Nell Harker, Jonah Pike, Cleo Marchetti, Sam Ostrow, Lottie Grange",
      "Bram Keller, Ada Winslow, Theo Quill, Maeve Tully, Otis Farrow",
      "Pippa Lune, Caspian Reeve, Edda Storm, Milo Hart, Juno Whitby",
    ],
  },
  14: {
    type: "DJ set",
    hours: [18, 19.5, 21, 23, 24.5],
    days: [
      "Copperplate, Low Orbit, Selkie, Night Allotment, Marlowe Disco",
      "Tape Garden, Fennel, Concrete Tide, Sister Voltage, DJ Marigold",
      "Soft Circuit, Bellwether, Kitchen Rave, Moth Club Radio, Last Ember",
    ],
  },
};

/**
 * One flat list by stage, then day, then place, 60 sets in all. The position matters: ACTS,
 * festivalPlaceOf and setsOf all take act 101 + index for it. Wren Calder, first on the second day
 * of stage 12, is at 15 + 5 + 0 = 20 and so is act 121. A name put in between moves the ids of all
 * that follow.
 */
const festivalSets = Object.entries(FESTIVAL).flatMap(([stageId, { type, hours, days }]) =>
  days.flatMap((names, day) =>
    names.split(", ").map((name, place) => ({ stageId: Number(stageId), type, name, day, place, hour: hours[place]! })),
  ),
);

/**
 * Every festival set makes an act of its own, so a name can come more than once: The Velvet Foxes
 * are act 115 at event 108 and act 172 at event 107.
 */
export const ACTS = [
  ...WINTER_ACTS.map((act) => ({ ...act, eventId: "101" })),
  ...festivalSets.map(({ name, type }, index) => ({
    id: String(101 + index),
    eventId: "108",
    display_name: name,
    performance_type: type,
    ...RIDERS[type],
  })),
  { id: "171", eventId: "110", display_name: "Ren Hoshino", performance_type: "Koto" },
  { id: "172", eventId: "107", display_name: "The Velvet Foxes", performance_type: "Live band" },
];

/** From 0 for the first act of a stage's day to 4 for the last. */
export const festivalPlaceOf = (actId: string): number => festivalSets[Number(actId) - 101]?.place ?? 0;

/**
 * Hours count from the midnight on which the event's day begins, with fractions for minutes, and
 * go past 24 for the small hours: 24.5 is half past midnight. A slot may name no act, one or
 * several.
 */
type Slot = [stageId: number, start: number, end: number, what: string, ...actIds: number[]];

/**
 * An act may have more than one set: act 4 plays from 19:00 to 19:45 and again in the duet with
 * act 5 at 21:15.
 */
const WINTER_SLOTS: Slot[] = [
  [1, 19.5, 20.25, "Opening", 3],
  [1, 20.5, 21.25, "Support", 2],
  [1, 21.5, 23, "Headline", 1],
  [2, 19, 19.75, "Acoustic", 4],
  [2, 20, 20.75, "Support", 5],
  [2, 21.25, 22, "Duet", 4, 5],
  [3, 18, 19.5, "Warm-up", 6],
  [4, 21, 23, "Late set", 6],
];

/** The supper of event 107, which has no stages. */
const SUPPER = [
  { kind: "tasting_flight", title: "Cider and cheese", hours: [17, 17.75], venue_label: "Barn", capacity: 24 },
  { kind: "demo", title: "Bread from old grains", hours: [17.5, 18.25], venue_label: "Bakehouse" },
  { kind: "paired_dinner", title: "Harvest table", hours: [19, 22.5], venue_label: "Barn", requires_ticket: true },
];

export function setsOf(world: World) {
  // The id is the event's id and then index + 10, so the rehearsal at -1 becomes "1019", the first
  // slot of the night "10110" and the last festival set, at 59, "10869". The ids stay distinct as
  // long as an event's indexes differ.
  const set = (
    eventId: string,
    midnight: number,
    [stageId, start, end, description, ...actIds]: Slot,
    index: number,
  ) => ({
    id: `${eventId}${index + 10}`,
    eventId,
    description,
    venue_id: stageId,
    start_at: toApiTime(midnight + start * HOUR),
    end_at: toApiTime(midnight + end * HOUR),
    participants: actIds.map((id) => ({ talent_booking_id: id })),
  });
  const [winterNight, festival] = [seededDay(world, "101"), seededDay(world, "108")];
  return [
    // Today. It names no act, whose first set would else be this one.
    { ...set("101", winterNight - 9 * DAY, [1, 14, 17, "Rehearsal"], -1), title: "Dress rehearsal" },
    ...WINTER_SLOTS.map((slot, index) => set("101", winterNight, slot, index)),
    ...SUPPER.map(({ hours: [start = 0, end = 0], ...item }, index) => ({
      ...set("107", seededDay(world, "107"), [0, start, end, ""], index),
      ...item,
      vertical: "food_drink",
      venue_id: null,
    })),
    ...festivalSets.map(({ stageId, day, place, hour }, index) => {
      // The last night ends at midnight. One set runs into the next.
      const start = stageId === 14 && day === 2 ? hour - 2 : hour;
      // On the last night of stage 14 the headliner starts at 24.5 − 2 = 22.5 and, with 1.5 hours,
      // ends at 24. Marrow & Thyme, third on the second day of stage 12, play from 16 to 19, while
      // the next act starts at 18.5.
      const length = stageId === 12 && day === 1 && place === 2 ? 3 : place === 4 ? 1.5 : 1;
      // The same 101 + index as in ACTS, which is what ties the set to its act.
      const slot: Slot = [stageId, start, start + length, place === 4 ? "Headline" : "", 101 + index];
      return set("108", festival + day * DAY, slot, index);
    }),
  ];
}
