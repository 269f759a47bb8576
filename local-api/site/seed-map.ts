/*
 * Draws a site plan as SVG and builds the places and trader pitches that lie on it. Drawing and
 * places are both written in the plan's own units, 1200 by 800, and at() turns the places into
 * fractions of the width and height. That shared grid is what keeps a marker on top of the shape
 * it belongs to.
 */
import type { MapPoint } from "../../src/site/map-geometry.ts";
import type { Seed } from "../workspace/collection.ts";
import type { mapPlaceFields, siteMapFields } from "./map-places.ts";

/**
 * The coordinates below are plain numbers on this grid, so a new size alone would shift the places
 * against the drawing's edges.
 */
const WIDTH = 1200;
const HEIGHT = 800;
/**
 * The middle of the plan, at(600, 400), becomes [0.5, 0.5].
 */
const at = (x: number, y: number): MapPoint => [x / WIDTH, y / HEIGHT];
/**
 * Corners run from the top left to the right, down and back to the left. The first one isn't
 * repeated at the end.
 */
const box = (x: number, y: number, width: number, height: number): MapPoint[] => [
  at(x, y),
  at(x + width, y),
  at(x + width, y + height),
  at(x, y + height),
];

const rect = (x: number, y: number, width: number, height: number, fill: string, more = "") =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${more}/>`;
/**
 * Four columns of three trees, two on either side of the hall.
 */
const trees = [60, 130, 1090, 1150]
  .flatMap((x) => [90, 190, 290].map((y) => `<circle cx="${x}" cy="${y}" r="26" fill="#c9d8bd"/>`))
  .join("");
/** The hall with its yard, and the street in front. */
const PLAN = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}">
${rect(0, 0, WIDTH, HEIGHT, "#eeebe4")}${trees}
${rect(220, 50, 760, 320, "#d9d5cb", 'stroke="#8d8778" stroke-width="6"')}
${rect(250, 80, 420, 260, "#e7e3da")}${rect(700, 80, 250, 120, "#e7e3da")}${rect(700, 220, 250, 120, "#e7e3da")}
${rect(80, 410, 1040, 320, "#f7f5f0", 'stroke="#b9b3a4" stroke-width="4"')}
${rect(0, 752, WIDTH, 48, "#cfccc5")}</svg>`;

/**
 * The scale's two points are 1040 units apart and stand for 65 metres, so 16 units make a metre.
 * The SVG is encoded because a bare "#" from its colours would end the data address early.
 */
export const seedSiteMaps: Seed<typeof siteMapFields> = () => [
  {
    id: "1",
    eventId: "101",
    plan: { image_url: `data:image/svg+xml,${encodeURIComponent(PLAN)}`, width: WIDTH, height: HEIGHT },
    scale: { a: at(80, 730), b: at(1120, 730), metres: 65 },
  },
];

type Place = Partial<typeof mapPlaceFields> & Pick<typeof mapPlaceFields, "name" | "icon" | "points">;

/**
 * Ids follow the position here, from 1, so new places belong at the end. The generator, fire lane
 * and fence don't set is_public.
 */
const PLACES: Place[] = [
  { name: "Food yard", icon: "food", kind: "area", points: box(110, 430, 520, 280), is_public: true },
  { name: "Market lane", icon: "other", kind: "area", points: box(680, 430, 400, 280), is_public: true },
  { name: "Main Hall", icon: "stage", points: [at(460, 130)], stage_id: 1, is_public: true },
  { name: "Quay Room", icon: "stage", points: [at(825, 140)], stage_id: 2, is_public: true },
  { name: "Long bar", icon: "bar", points: [at(300, 290)], is_public: true },
  { name: "Toilets", icon: "toilets", points: [at(790, 280)], quantity: 14, is_public: true },
  { name: "First aid", icon: "first_aid", points: [at(900, 280)], is_public: true },
  { name: "Doors", icon: "entrance", points: [at(600, 385)], is_public: true },
  { name: "Yard gate", icon: "exit", points: [at(655, 740)], is_public: true },
  { name: "North exit", icon: "exit", points: [at(460, 45)], is_public: true },
  { name: "Tap", icon: "water", points: [at(655, 470)], is_public: true },
  { name: "Generator", icon: "power", points: [at(60, 760)], notes: "125 A. Refuelled at 17:00." },
  { name: "Fire lane", icon: "route", kind: "line", points: [at(655, 780), at(655, 560), at(600, 400)] },
  {
    name: "Yard fence",
    icon: "fence",
    item_type: "Site boundary",
    kind: "line",
    points: [at(80, 410), at(80, 730), at(1120, 730), at(1120, 410)],
  },
];

/** Two rows in each part of the yard. Those who are only approved have no pitch yet. */
const PITCHES = [
  ...["A", "B"].flatMap((row, down) =>
    [1, 2, 3, 4, 5, 6].map((place) => ({ code: row + place, corner: [50 + place * 80, 455 + down * 140] as const })),
  ),
  ...["C", "D"].flatMap((row, down) =>
    [1, 2, 3, 4].map((place) => ({ code: row + place, corner: [620 + place * 92, 455 + down * 140] as const })),
  ),
];
/**
 * From pitch code to sales vendor id. A code that isn't listed, such as A5, gets null.
 */
const HOLDERS: Record<string, number> = { A1: 1, A2: 3, A3: 4, A4: 5, A6: 2, B1: 6, B6: 14, C1: 7, C2: 8 };

/**
 * Pitches count from 101 to stay apart from the places. Rows follow one another, so A1 is 101, B1
 * is 107 and C1 is 113. A1's corner is at 130, 455, and its 62 units leave a gap of 18 before A2.
 */
export const seedMapPlaces: Seed<typeof mapPlaceFields> = () => [
  ...PLACES.map((place, index) => ({ id: String(index + 1), eventId: "101", ...place })),
  ...PITCHES.map(({ code, corner: [x, y] }, index) => ({
    id: String(index + 101),
    eventId: "101",
    name: `Pitch ${code}`,
    icon: "trader",
    kind: "area" as const,
    points: box(x, y, 62, 62),
    sales_vendor_id: HOLDERS[code] ?? null,
  })),
];
