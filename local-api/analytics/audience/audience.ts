// Who the buyers are. What they like is made up from their number, since the ledger knows no social network.
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { chanceOf } from "../../sales/chance.ts";
import { ticketCountOf } from "../../sales/figures.ts";
import { ordersOfBrand, salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import type { World } from "../../world.ts";
import { buyerCountOf, buyerOf, deviceOf, groupsOf, isValid } from "./buyers.ts";

const FIRST_WORDS = "Velvet Northern Paper Copper Midnight Wild Golden Quiet Electric Harbour Silver".split(" ");
const LAST_WORDS = "Foxes Lantern Tide Orchard Signal Meadow Compass Anchor Echo Garden Owl Parade Ember".split(" ");
/**
 * Each category with the word that ends its pages' names; an empty one adds nothing.
 */
const PAGE_KINDS = {
  "Musician/Band": "",
  "Bar/Club": "Club",
  "Restaurant/Cafe": "Kitchen",
  Festival: "Festival",
  "Record Label": "Records",
  Magazine: "Weekly",
  Musician: "Solo",
  "Clothing (Brand)": "Supply",
  "Music Genre": "Wave",
  "Sports Team": "Rovers",
};
const TRAITS = ["Live music", "Food and drink", "Travel", "Film", "Outdoors", "Fashion", "Sport", "Gaming"];
const JOBS = ["Student", "Teacher", "Designer", "Nurse", "Software Engineer", "Chef", "Photographer", "Accountant"];

/**
 * Both lists advance together. Their lengths, 11 and 13, share no factor, so 143 names pass before
 * one returns; lists with a common factor would repeat sooner.
 */
const nameAt = (rank: number) => `${FIRST_WORDS[rank % FIRST_WORDS.length]} ${LAST_WORDS[rank % LAST_WORDS.length]}`;

/**
 * Gives two rows per buyer, at most 30,000, and none without buyers. The counts fall with the
 * rank: for 1,000 buyers the first row has 850 and the one at rank 40 has 505.
 */
function interestsOf(buyers: number, kinds: [category: string, ending: string][]) {
  const chance = chanceOf(kinds.length);
  return Array.from({ length: Math.min(30_000, Math.ceil(buyers * 2)) }, (_, rank) => {
    const [category, ending] = chance.mostlyFirst(kinds);
    // Numbers the names once they repeat: ranks 0 to 142 are in round 0, which the filter drops,
    // and rank 143 gets a 2.
    const round = Math.floor(rank / (FIRST_WORDS.length * LAST_WORDS.length));
    return {
      name: [nameAt(rank), ending, round && round + 1].filter(Boolean).join(" "),
      category,
      count: String(Math.round((buyers * 0.85) / (1 + rank / 40) ** 0.75)),
      followers: chance.between(2_000, 900_000),
      link: `https://pages.example/${rank + 1}`,
    };
  });
}

function audienceOf(world: World, all: Order[], section?: string) {
  const orders = all.filter(isValid);
  // One valid order must be at least a day old. Having no orders ends here as well, and so does an
  // unknown section, before it is looked at.
  if (!orders.some(({ placedAt }) => placedAt <= world.now().getTime() - DAY))
    throw new Refusal(404, "This report is not available yet. Please try again in 24 hours");
  const buyers = buyerCountOf(orders);
  // Falls with the rank: of 100 buyers and a most of 0.8, rank 0 gets 80 and rank 3 gets 40.
  // Rounding up keeps small audiences from showing zeros.
  const share = (rank: number, most: number) => Math.ceil((buyers * most) / (1 + rank / 3));

  if (section === "likes") return { likes: interestsOf(buyers, Object.entries(PAGE_KINDS)) };
  // interestsOf makes two rows per buyer, so half the buyers give about one row for each.
  if (section === "music") {
    const genres = ["Indie", "Folk", "Electronic", "Jazz", "Hip Hop"];
    return {
      musicstreaming: interestsOf(
        buyers / 2,
        genres.map((genre) => [genre, ""]),
      ),
    };
  }
  if (section === "gender") {
    // An unknown buyer, one without a gender and one with "other" all count as undisclosed.
    const groups = groupsOf(orders, (order) =>
      (buyerOf(world, order)?.gender ?? "other").replace("other", "undisclosed"),
    );
    // These are tickets, not buyers: one order of four tickets adds four.
    return { gender: Object.fromEntries(groups.map(([gender, own]) => [gender, sum(own, ticketCountOf)])) };
  }
  // A missing section is refused here too.
  if (section !== "psychographics") throw new Refusal(400, `There is no section "${section}"`);
  const traits = TRAITS.map((name, rank) => ({ name, count: share(rank, 0.8) }));
  const professions = JOBS.map((title, rank) => ({ title, company: `${nameAt(rank)} Ltd`, number: share(rank, 0.1) }));
  return { psychographics: { buyers, traits, professions } };
}

/**
 * Counts buyers, not orders, so several orders of one buyer on the same device count once.
 */
const devicesOf = (orders: Order[]) =>
  groupsOf(orders, ({ traffic }) => traffic && deviceOf(traffic).device_name).map(([name, own]) => ({
    name,
    count: buyerCountOf(own),
  }));

export function addAudienceRoutes({ app, world }: Api): void {
  const ofEvent = (c: Context) => salesOf(world, eventFor(c, "event.audience").id).orders;
  const ofBrand = (c: Context) => ordersOfBrand(world, brandFor(c, "brand.view").id);
  // Two routes name the section in the path; the third takes it from the query, as in
  // ?section=likes.
  const answer = (c: Context, orders: Order[]) =>
    c.json({ data: { audience: audienceOf(world, orders, c.req.param("section") ?? c.req.query("section")) } });

  app.get("/api/events/:id/relationships/audience/:section", (c) => answer(c, ofEvent(c)));
  app.get("/api/brands/:id/relationships/audience/:section", (c) => answer(c, ofBrand(c)));
  app.get("/api/audience/:brandId", (c) => answer(c, ofBrand(c)));

  app.get("/api/events/:id/relationships/devices", (c) => {
    const orders = ofEvent(c);
    // Every order falls into exactly one of the two lists. Unlike the audience, devices are shown
    // from the first order on.
    const others = orders.filter((order) => !isValid(order));
    return c.json({ data: { devices: devicesOf(orders.filter(isValid)), non_valid_devices: devicesOf(others) } });
  });
}
