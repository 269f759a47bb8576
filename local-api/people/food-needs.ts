import { announce, forgetVersions } from "../workspace/changes.ts";
import { amend, enter, noText, workspaceTable, type Seed } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import type { PersonRef } from "./person-ref.ts";
import { isOfPerson } from "./person.ts";
import { volunteers } from "./volunteers.ts";

const foodNeedFields = {
  person_kind: "crew" as PersonRef["person_kind"],
  person_id: 0,
  /** "vegetarian", "vegan", "gluten_free", "dairy_free", "nut_allergy", "halal", "kosher" or "other". */
  needs: [] as string[],
  /** All that they have said, in their own words. */
  note: noText,
  /** Somebody who has no needs has said so too. */
  answered: true,
  /** It was copied from their application to volunteer. */
  from_application: false,
};

const seedFoodNeeds: Seed<typeof foodNeedFields> = () => [
  { id: "1", eventId: "101", person_kind: "crew", person_id: 3, needs: ["vegan"], note: "Vegan, honey is fine" },
  {
    id: "2",
    eventId: "101",
    person_kind: "volunteer",
    person_id: 2,
    needs: ["nut_allergy"],
    note: "Nut allergy, carries a pen",
    from_application: true,
  },
  { id: "3", eventId: "101", person_kind: "crew", person_id: 1 },
];

/** What somebody can't eat: one record a person, whoever writes it down, and whoever cooks by it. */
const foodNeeds = workspaceTable(foodNeedFields, seedFoodNeeds);

export const foodNeedsOf = (world: World, { person_kind, person_id }: PersonRef) =>
  foodNeeds(world).all((row) => row.person_kind === person_kind && row.person_id === person_id)[0];

/** What somebody has said last, in any of the lists in which they stand, or else what the team has noted. */
export function latestFoodNeedsOf(world: World, person: PersonRef & { eventId: string }) {
  const isTheirs = isOfPerson(world, person);
  return foodNeeds(world)
    .all(isTheirs)
    .toSorted(
      (one, other) => Number(other.answered) - Number(one.answered) || other.updated_at.localeCompare(one.updated_at),
    )[0];
}

const WORDS: [need: string, said: RegExp][] = [
  ["vegetarian", /vegetari|veggie/i],
  ["vegan", /vegan/i],
  ["gluten_free", /gluten|co?eliac|zöliakie/i],
  ["dairy_free", /dairy|la[ck]tose|milk|milch/i],
  ["nut_allergy", /\b(pea)?nuts?\b|(?<!ge)n[uü]ss/i],
  ["halal", /halal/i],
  ["kosher", /kosher/i],
  // Whoever is vegan and can't eat sesame counts for both.
  ["other", /\b(eggs?|(shell)?fish|prawns?|sesame|soya?|mustard|celery|lupins?|sulphites?)\b/i],
];

const DIETS = ["vegetarian", "vegan", "halal", "kosher"];

/** Not every "ei": it is an egg in German. Nor every "sin", which is "their" in Swedish. */
const NO = `(${[
  "no( known| food| tengo| soy)*|none|nothing|not|without",
  "keine?|nein|nichts?|ohne",
  "ning[uú]n[oa]?|nada|sin(?= ale)",
  "aucune?|non|rien|pas|sans",
  "ingen|ingenting|inga|inget|intet|ikke|inte|nej|nei",
  "ei (ole|mitään)|ei(?= allergi[ao])",
  "tidak( ada)?|tanpa",
  "нет|ничего|без",
  "(特に)?(なし|無し|ない|ありません)",
].join("|")})`;
const ALLERGY = /al+[eé]rg|аллерг|アレルギー/i;
const NO_ALLERGY = new RegExp(
  `(?<!\\p{L})${NO} *(d['’])?(${ALLERGY.source})\\p{L}*|(${ALLERGY.source})\\p{L}*?[ :はが]*${NO}(?=\\s*([,.;!、。\\n]|$))`,
  "giu",
);
/** Signs, or "and" and "or" in the interface's languages. */
const BETWEEN =
  /[,.;&+/()[\]、。\n]|(?<!\p{L})(?:and|or|und|oder|et|ou|y|o|og|eller|och|ja|tai|dan|atau|и|или)(?!\p{L})/iu;
const NOTHING = new RegExp(`^(-|n/a|${NO})?[.!。]?$`, "iu");

/**
 * The kitchen counts by the words that it finds in what people write, in English or German. An allergy counts in any of
 * the interface's languages, also where nobody knows to what.
 */
export function needsIn(note: string): string[] {
  const said = note.replaceAll(NO_ALLERGY, "").trim();
  if (NOTHING.test(said)) return [];
  const needsOf = (text: string) => WORDS.flatMap(([need, words]) => (words.test(text) ? need : []));
  const found = needsOf(note);
  // Whatever isn't among the words, such as the kiwi of "nuts and kiwi", is for the kitchen to read.
  const hasOther = said.split(BETWEEN).some((part) => {
    const needs = needsOf(part);
    return needs.length
      ? ALLERGY.test(part) && needs.every((need) => DIETS.includes(need))
      : !NOTHING.test(part.trim());
  });
  return hasOther || !found.length ? [...new Set([...found, "other"])] : found;
}

export interface SaidNeeds {
  no_needs?: boolean;
  note?: string;
}

/** For another record of the same person, unless they have said something there. */
export function keepFoodNeeds(world: World, from: PersonRef, to: PersonRef, user?: UserRow): void {
  const said = foodNeedsOf(world, from);
  if (said?.answered && !foodNeedsOf(world, to)?.answered)
    recordFoodNeeds(world, said.eventId, to, { no_needs: !said.note, note: said.note ?? undefined }, { user });
}

/** Where somebody's details had to go. */
export function forgetFoodNeeds(world: World, person: PersonRef, user?: UserRow): void {
  const known = foodNeedsOf(world, person);
  if (!known) return;
  foodNeeds(world).remove(known.id);
  announce(world, "food_needs", { before: known }, user);
  forgetVersions(world, "food_needs", known);
}

export function recordFoodNeeds(
  world: World,
  eventId: string,
  { person_kind, person_id }: PersonRef,
  said: SaidNeeds,
  { user, from_application = false }: { user?: UserRow; from_application?: boolean } = {},
): void {
  const note = (!said.no_needs && said.note?.trim()) || null;
  const answered = !!said.no_needs || !!note;
  const values = { needs: note ? needsIn(note) : [], note, answered, from_application };
  const known = foodNeedsOf(world, { person_kind, person_id });
  if (known) amend(world, "food_needs", known, values, user);
  else enter(world, "food_needs", foodNeeds, { eventId, person_kind, person_id, ...values }, user);
  // The list of volunteers shows it too.
  const volunteer = person_kind === "volunteer" ? volunteers(world).find(person_id) : undefined;
  if (volunteer && volunteer.dietary_restrictions !== note)
    amend(world, "volunteer", volunteer, { dietary_restrictions: note }, user);
}
