// A brand's onboarding: the assistant asks topic by topic, and an artwork is composed from what it remembers.
import { createHash } from "node:crypto";
import type { Api } from "../api.ts";
import { DAY, SECOND } from "../clock.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { BrandRow, World } from "../world.ts";
import { say } from "./assistant-scripts.ts";
import { memories, rememberMemory } from "./changing-scripts.ts";
import { aboutBrand } from "./subjects.ts";

/**
 * The order is the order of asking, and the keys decide which memories count as onboarding topics.
 */
const QUESTIONS = new Map([
  ["identity", "What is your brand about?"],
  ["audience", "Who comes to your events?"],
  ["events", "What kind of events do you put on?"],
  ["voice", "How do you sound when you write to your audience?"],
  ["look", "Which colours and styles belong to you?"],
  ["goals", "What do you want to achieve this year?"],
]);
const LEAST_TOPICS = 2;
const PAINTINGS_A_DAY = 8;

/**
 * Memories of the brand on other topics are passed over, so they neither count towards a painting
 * nor show in it.
 */
const topicsOf = (world: World, id: string) =>
  memories(world).all(({ brandId, topic }) => brandId === id && QUESTIONS.has(topic));

/** Words answer the first open topic, unless they name another before a colon. */
export const onboardingScript = aboutBrand("brand.manage", function* (scene, brand) {
  // Looks afresh at each call, because the script needs the answer both before and after it has
  // remembered something. A topic is open while no memory has the id "brand/topic".
  const open = () => [...QUESTIONS.keys()].find((topic) => !memories(scene.world).find(`${brand.id}/${topic}`));
  // "Audience: students" gives the name "Audience" and the rest "students". "Note: we love jazz"
  // matches as well, but "note" is no topic, so the whole prompt answers the first open one. The
  // `s` flag lets the rest run over several lines.
  const [, name = "", rest = ""] = /^(\w+):\s*(.+)/s.exec(scene.turn.prompt) ?? [];
  const isNamed = QUESTIONS.has(name.toLowerCase());
  const topic = isNamed ? name.toLowerCase() : open();
  // With every topic known and none named, `topic` is undefined and nothing is stored.
  if (topic) yield* rememberMemory(scene, brand.id, topic, isNamed ? rest : scene.turn.prompt);
  // The second call of `open` comes after the memory is stored; before it, the question just
  // answered would be asked again.
  const next = QUESTIONS.get(open() ?? "") ?? 'I know all that I need. To correct me, write "audience: …".';
  yield* say(topic ? `Thank you, I will remember that. ${next}` : next);
});

interface StudioRow {
  /** The brand's. */
  id: string;
  /**
   * Null until the first restart.
   */
  restartedAt: string | null;
  /** When each painting was begun. */
  paintings: number[];
  /** What was known when the last one was. */
  paintedFrom?: string;
  /**
   * Typed by the fields set at the start; the title, description and elements are added to the
   * same object when composing ends.
   */
  artwork: { id: number; version: number; status: string } | null;
}

export const studios = table<StudioRow>();

/**
 * Each row is read by position in `compose`, as night, dusk, glow and light.
 */
const PALETTES = [
  ["#120d31", "#5b2a86", "#ff6f91", "#ffc75f"],
  ["#04202c", "#0b6e75", "#4fd1c5", "#fdf0d5"],
  ["#1f0c14", "#9a2f2f", "#ff8c42", "#ffe8a3"],
];

/** A sun over waves: one wave and a handful of stars for each topic. The same knowledge gives the same picture. */
function compose(name: string, topics: string[], seed: string) {
  // The seed's hash serves as 128 dice, one byte a throw. The palette and the sun take one each,
  // and a topic takes 14: three for each of four stars and two for its wave. Six topics need 86
  // and nine need all 128; a tenth would read past the end and throw.
  const dice = createHash("shake256", { outputLength: 128 }).update(seed).digest();
  let thrown = 0;
  // Gives a whole number from 0 to just below `most`: a byte of 128 with a `most` of 3 is
  // floor(1.5) = 1. Each call uses up a byte, so changing the order of calls changes the picture.
  const upTo = (most: number) => Math.floor((dice.readUInt8(thrown++) / 256) * most);
  const [night, dusk, glow, light] = PALETTES[upTo(PALETTES.length)] ?? [];
  const stops = [night, dusk, glow].map((color, at) => ({ offset: at / 2, color }));
  const sun = { kind: "circle", cx: 300 + upTo(600), cy: 470 };
  const stars = Array.from({ length: topics.length * 4 }, (_, at) => {
    const place = { cx: upTo(1200), cy: upTo(360), r: 1.5 + upTo(3) };
    return { id: `star-${at}`, kind: "circle", layer: "back", ...place, fill: light, motion: "twinkle" };
  });
  const waves = topics.flatMap((topic, at) => {
    // Waves share out the 260 units below 510: two topics lie at 510 and 640. Later ones are drawn
    // over earlier ones.
    const y = 510 + (at * 260) / topics.length;
    // The crest strokes this curve as it is, while the wave closes it at 840, below the ground's
    // 800, so that its lower edge stays out of sight.
    const d = `M-40 ${y} C300 ${y - upTo(140)} 800 ${y + upTo(140)} 1240 ${y - 30}`;
    return [
      { id: `${topic}-wave`, kind: "path", d: `${d} V840 H-40 Z`, fill: at % 2 ? night : dusk, motion: "drift" },
      { id: `${topic}-crest`, kind: "path", d, stroke: at % 2 ? light : glow, stroke_width: 3 },
    ];
  });
  // Long names shrink to fit: 10 characters would allow 170 and are held to 96, while 34 get 50.
  const words = { text: name, font_size: Math.min(96, 1700 / name.length), weight: 700, letter_spacing: 2 };
  return {
    title: `${name} at dusk`,
    description: `A wave for each thing that is known of the brand: ${topics.join(", ")}.`,
    elements: [
      { id: "sky", kind: "gradient", x2: 0, y2: 1, stops },
      { id: "ground", kind: "rect", layer: "back", x: 0, y: 0, width: 1200, height: 800, fill: "url(#sky)" },
      ...stars,
      { id: "halo", ...sun, r: 220, fill: glow, opacity: 0.6, blur: 40, blend: "screen" },
      { id: "sun", ...sun, r: 130, fill: light },
      ...waves,
      { id: "name", kind: "text", layer: "front", x: 600, y: 220, ...words },
    ],
  };
}

export function addOnboardingRoutes({ app, world }: Api): void {
  const PATH = "/api/brands/:id/onboarding-studio";
  // A studio is made the first time that its brand is asked for, so even the GET route can add a
  // row.
  const studioOf = ({ id }: BrandRow) =>
    studios(world).find(id) ?? studios(world).add({ id, restartedAt: null, paintings: [], artwork: null });

  function stateOf({ id, restartedAt, paintings, artwork }: StudioRow) {
    const known = topicsOf(world, id);
    // The limit covers the last 24 hours rather than a calendar day, so a place frees up as each
    // painting passes that age.
    const isAtLimit = paintings.filter((at) => at > world.now().getTime() - DAY).length >= PAINTINGS_A_DAY;
    return {
      brand_id: Number(id),
      topics: known.map(({ topic, content, version }) => ({ key: topic, topic, summary: content, version })),
      can_paint: known.length >= LEAST_TOPICS && !isAtLimit,
      daily_limit_reached: isAtLimit,
      restarted_at: restartedAt,
      artwork,
    };
  }

  app.get(PATH, (c) => c.json({ data: stateOf(studioOf(brandFor(c, "brand.manage"))) }));

  app.post(`${PATH}/artwork`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { repaint } = await c.req.json<{ repaint?: boolean }>();
    const studio = studioOf(brand);
    const { can_paint, topics } = stateOf(studio);
    const known = JSON.stringify(topics);
    // Nothing is painted while one is in progress, or when nothing has changed since the last.
    // `repaint` lifts the second rule but not the limits in `can_paint`. In those cases the
    // request still succeeds and returns the present state.
    if (can_paint && studio.artwork?.status !== "composing" && (repaint || known !== studio.paintedFrom)) {
      // `push` returns the new length, so ids run 1, 2, 3. They don't repeat as long as old times
      // stay in the list, which is why `stateOf` filters it without trimming.
      const id = studio.paintings.push(world.now().getTime());
      const artwork = (studio.artwork = { id, version: id, status: "composing" });
      const keys = topics.map(({ key }) => key);
      studio.paintedFrom = known;
      // The callback fills in the artwork it was started for, not `studio.artwork`: after a
      // restart in the meantime the result lands on a detached object and doesn't reappear. The id
      // is part of the seed, so a repaint from the same knowledge looks different.
      world.clock.after(3 * SECOND, () =>
        Object.assign(artwork, compose(brand.displayName, keys, known + id), {
          status: "ready",
          completed_at: toApiTime(world.now()),
        }),
      );
    }
    return c.json({ data: stateOf(studio) });
  });

  app.post(`${PATH}/restart`, (c) => {
    const studio = studioOf(brandFor(c, "brand.manage"));
    for (const { id } of topicsOf(world, studio.id)) memories(world).remove(id);
    // `paintings` is kept, so restarting doesn't reset the daily limit. `paintedFrom` is cleared,
    // so that the same answers given again can be painted without `repaint`.
    Object.assign(studio, { restartedAt: toApiTime(world.now()), artwork: null, paintedFrom: undefined });
    return c.json({ data: stateOf(studio) });
  });
}
