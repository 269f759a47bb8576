import { noText, workspaceTable, type Seed } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import type { PersonRef } from "./person-ref.ts";

const foodNeedFields = {
  person_kind: "crew" as PersonRef["person_kind"],
  person_id: 0,
  /** "vegetarian", "vegan", "gluten_free", "dairy_free", "nut_allergy", "halal", "kosher" or "other". */
  needs: [] as string[],
  note: noText,
  /** Somebody who has no needs has said so too. */
  answered: true,
  /** It was copied from their application to volunteer. */
  from_application: false,
};

const seedFoodNeeds: Seed<typeof foodNeedFields> = () => [
  { id: "1", eventId: "101", person_kind: "crew", person_id: 3, needs: ["vegan"] },
  { id: "2", eventId: "101", person_kind: "volunteer", person_id: 2, needs: ["nut_allergy"], note: "Carries a pen" },
  { id: "3", eventId: "101", person_kind: "crew", person_id: 1 },
];

/** What somebody can't eat: one record a person, whoever writes it down, and whoever cooks by it. */
export const foodNeeds = workspaceTable(foodNeedFields, seedFoodNeeds);

export const foodNeedsOf = (world: World, { person_kind, person_id }: PersonRef) =>
  foodNeeds(world).all((row) => row.person_kind === person_kind && row.person_id === person_id)[0];
