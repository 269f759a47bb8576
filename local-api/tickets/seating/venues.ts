// Three venues' own plans, each around the point (0, 0). Their tiers are ticket types' ids.
import type { MapObject } from "../../../src/tickets/seating/renderer/seat-map-data.ts";
import { mapOf, PITCH, sectionOf, times, type MapDocument, type Part } from "./layout.ts";

type Venue = NonNullable<MapDocument["venue"]>;

const object = (id: string, type: string, x: number, y: number, more: Partial<MapObject>): MapObject => {
  return { id, type, deleted: 0, x, y, ...more };
};

/**
 * Since `more` is spread last, it can replace the height of 130, as the supper club does with 90.
 */
const stage = (y: number, width: number, more?: Partial<MapObject>): Part => ({
  object: object("stage", "stencil", 0, y, { width, height: 130, ...more }),
});

/**
 * One id serves both the object and its group. Where a venue lists `capacities`, that id is the
 * key there too, so the two must change together.
 */
const area = (id: string, label: string, tier: string, x: number, y: number, more: Partial<MapObject>): Part => ({
  object: object(id, "standing", x, y, { size: 18, ...more }),
  group: { id, label, tier },
});

/** The first of two seats is the left one. */
function tableOf(id: string, label: string, tier: string, x: number, y: number, count: number): Part {
  // The radius is a distance from the table's own middle, so two seats end up at x -2 and 2, and
  // six lie on a circle of 30.
  const radius = count === 2 ? 2 : 30;
  const seats = times(count, (at) => {
    // The angle starts at half a turn, where the cosine is -1, so seat 1 is leftmost. With two
    // seats the second gets a full turn and lands on the right; with six, each step is 60 degrees.
    const angle = Math.PI * (1 + (2 * at) / count);
    return { id: `${id}-1-${at + 1}`, cx: radius * Math.cos(angle), cy: radius * Math.sin(angle) };
  });
  // Units and seats both come from `count`, so the unit labelled "seat 3" belongs with the seat
  // whose id ends in "-1-3".
  return {
    object: object(id, count === 2 ? "table_2" : "table_circle", x, y, { children: [{ children: seats }] }),
    group: { id, label, groups: [{ label: "", units: times(count, (at) => ({ tier, label: `seat ${at + 1}` })) }] },
  };
}

/** 2,000 seats in rows, and one object of every other kind. */
export function concertHall([stalls, circle, standing, boxes]: string[]): Venue {
  // Each side yields its stalls and then its circle, so the ids run 10, 20, 11, 21, 12, 22. A row
  // has 14 + 22 + 14 = 50 seats across the sides, which makes 1,200 in 24 rows and 800 in 16.
  const sections = [-1, 0, 1].flatMap((side) => {
    const [suffix, seats] = side ? [side < 0 ? " left" : " right", 14] : ["", 22];
    return [
      sectionOf(`1${side + 1}`, { name: `Stalls${suffix}`, rows: 24, seats }, stalls!, side * 21 * PITCH, -560),
      sectionOf(`2${side + 1}`, { name: `Circle${suffix}`, rows: 16, seats }, circle!, side * 21 * PITCH, 360),
    ];
  });
  // Index 2 is the centre stalls because every side adds two sections. The first six seats of its
  // last row are changed in place, before the section goes into `parts`.
  for (const seat of sections[2]!.object.children!.at(-1)!.children!.slice(0, 6)) seat.type = "wheelchair";
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="1350" height="950"><rect x="2" y="2" width="1346" height="946" rx="40" fill="#faf9f7" stroke="#cbc7bd" stroke-width="2"/></svg>`;
  const hollow = { width: 260, height: 260, inner_width: 120, inner_height: 120 };
  // The second step lies 90 further on than the first and both are 80 high, which leaves 10
  // between them.
  const steps = [0, 1].map((step) => ({ x: step * 30, y: step * 90, width: 220, height: 80 }));
  const parts = [
    { object: object("floor", "with_svg", 0, 0, { svg, height: 1900 }) },
    stage(-850, 900, { label_size: 22, label_x: 0, label_y: 812 }),
    area("31", "Pit", standing!, 0, -710, { standingAreaShape: "rect", width: 900, height: 90 }),
    area("32", "Bar ring", standing!, -1170, -450, { standingAreaShape: "ring", ...hollow }),
    area("33", "Gallery", standing!, 1170, -450, { standingAreaShape: "oval", ...hollow }),
    area("34", "Steps", standing!, -1190, 100, { standingAreaShape: "multiple_rects", rects: steps }),
    {
      object: object("35", "general_admission_section", 1170, 140, {
        width: 240,
        height: 160,
        seatingType: "standing",
      }),
      group: { id: "35", label: "Foyer" },
    },
    ...sections,
    ...times(3, (at) => tableOf(`4${at}`, `Box ${at + 1}`, boxes!, -1170, 480 + at * 130, 6)),
    ...times(3, (at) => tableOf(`5${at}`, `Table ${at + 1}`, boxes!, 1170, 480 + at * 130, 2)),
  ];
  // The capacity keys match the ids of the areas "31" to "34".
  return {
    ...mapOf(parts),
    options: { range_x: 2740, range_y: 1940 },
    capacities: { 31: 120, 32: 30, 33: 30, 34: 20 },
  };
}

export function arena([lower, floor]: string[]): Venue {
  // A step is an eighth of a turn, and the factor 1.4 makes the ring wider than it is high: at
  // radius 480, step 0 gives (672, 0) and step 2 gives (0, 480).
  const corner = (step: number, radius: number) => {
    const angle = (step * Math.PI) / 4;
    return { x: 1.4 * radius * Math.cos(angle), y: radius * Math.sin(angle) };
  };
  // All eight are placed at (0, 0), as their four corners are given separately under `blocks`.
  const blocks = times(8, (at) =>
    sectionOf(`10${at + 1}`, { name: `Block 10${at + 1}`, rows: 6, seats: 10 }, lower!, 0, 0),
  );
  const edgesOf = (from: number, to: number) => {
    const [topLeft, topRight] = [corner(from, 480), corner(to, 480)];
    return { edges: { topLeft, topRight, bottomRight: corner(to, 300), bottomLeft: corner(from, 300) } };
  };
  const parts = [
    { object: object("stage", "stencil", 0, -120, { width: 300, height: 110, stencil: "dj" }) },
    area("31", "Floor", floor!, 0, 70, { standingAreaShape: "rect", width: 480, height: 180 }),
    ...blocks,
  ];
  // Trimming 0.03 of a step at both ends leaves 0.06 between neighbours, or 2.7 degrees of the
  // angle. The keys have to be the sections' object ids.
  return {
    ...mapOf(parts),
    blocks: Object.fromEntries(blocks.map((block, at) => [block.object.id, edgesOf(at + 0.03, at + 0.97)])),
    options: { range_x: 1420, range_y: 1040 },
    capacities: { 31: 400 },
  };
}

export function supperClub([booths, tables]: string[]): Venue {
  // Five booths and eight tables to a row both run from x -280 to 280. Tables past the tenth get
  // ids "210" to "215", which still differ from the booths' "10" to "14".
  const parts = [
    stage(-220, 320, { stencil: "dance_floor", label: "Dance floor", height: 90 }),
    ...times(5, (at) => tableOf(`1${at}`, `Booth ${at + 1}`, booths!, (at - 2) * 140, -80, 6)),
    ...times(16, (at) => tableOf(`2${at}`, `Table ${at + 1}`, tables!, ((at % 8) - 3.5) * 80, at < 8 ? 70 : 170, 2)),
  ];
  return { ...mapOf(parts), options: { range_x: 760, range_y: 600 }, meta: { name: "Supper club", isPPP: true } };
}
