/*
 * Pins down how `needsIn` turns a free note into the needs that the kitchen counts, in several
 * languages and with negations.
 */
import { expect, test } from "vitest";
import { needsIn } from "./food-needs.ts";

// The order of the needs matters, since `toEqual` compares arrays place by place: they follow the
// order of the word list, with "other" last. In "Gluten et noix", "et" parts the two words;
// "gluten" is known, "noix" isn't, so the result is "gluten_free" and "other".
test.each([
  ["Celiac, no peanuts", ["gluten_free", "nut_allergy"]],
  ["Vegetarisch, Erdnussallergie", ["vegetarian", "nut_allergy"]],
  ["Laktosefrei", ["dairy_free"]],
  ["Allergic to kiwi", ["other"]],
  ["None", []],
  ["Keine Allergien", []],
  ["Без рыбы", ["other"]],
  ["Vegetariana, alérgica a los cacahuetes", ["vegetarian", "other"]],
  ["Vegetarian, allergic to kiwi", ["vegetarian", "other"]],
  ["Gluten-free, allergic to kiwi", ["gluten_free", "other"]],
  ["Vegetarisch, Allergie: Ei", ["vegetarian", "other"]],
  ["Vegan, no known allergies", ["vegan"]],
  ["Allergic to nuts and kiwi", ["nut_allergy", "other"]],
  ["nuts or kiwi", ["nut_allergy", "other"]],
  ["nuts/kiwi", ["nut_allergy", "other"]],
  ["Gluten et noix", ["gluten_free", "other"]],
  ["Coeliac, no pork", ["gluten_free", "other"]],
  ["Halal, pas d’allergies", ["halal"]],
  ["Ninguna", []],
  ["Ninguno", []],
  ["Аллергии нет", []],
  ["アレルギーは特にありません。", []],
])("the kitchen reads '%s' as %j", (note, needs) => expect(needsIn(note)).toEqual(needs));
