/*
 * Keeps the extra questions of an event, asks them at the checkout and writes the answers onto the
 * order or its tickets. Answers are stored under a question's label and not its id, which is why a
 * changed label has to be carried over to the answers already given.
 */
import { html } from "hono/html";
import type { CustomField } from "../../../src/events/settings/custom-fields/custom-fields.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { joinCheckout, type CheckoutStep, type Shopping } from "../../outside/checkout.ts";
import { addResource } from "../../resource.ts";
import { renameQuestion } from "../../sales/writes.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

/**
 * Both the groups that a field may belong to and the order in which the list answers them.
 */
const GROUPS = ["order", "ticket"];

const BLANK: Omit<CustomField, "id"> = {
  parentType: "order",
  type: "text",
  label: "",
  name: "",
  defaultValue: "",
  order: 0,
  options: [],
  required: false,
  enabled: true,
  visible: true,
  editable: false,
};

export const customFields = table<CustomField & { eventId: string }>(() => [
  { ...BLANK, id: "811", eventId: "101", type: "textarea", label: "Any access needs?", name: "accessNeeds", order: 1 },
]);

export function copyCustomFields(world: World, sourceId: string, eventId: string): void {
  for (const row of customFields(world).all((one) => one.eventId === sourceId))
    customFields(world).create({ ...row, eventId });
}

/** The shop asks each field once, as a line of text; an answer about tickets goes onto all of the order's. */
function askingBuyers(world: World): CheckoutStep {
  // The default stands in only for a parameter that is missing. A buyer who empties the input
  // sends "", which stays empty and then fails a required field.
  const askedOf = ({ event, params }: Shopping) =>
    customFields(world)
      .all(({ eventId, enabled, visible }) => eventId === event.id && enabled && visible)
      .toSorted((one, other) => one.order - other.order)
      .map((field) => ({ ...field, answer: (params[`field-${field.id}`] ?? field.defaultValue).trim() }));
  return {
    show: (shopping) =>
      html`${askedOf(shopping).map(
        ({ id, label, answer }) => html`<label>${label} <input name="field-${id}" value="${answer}" /></label>`,
      )}`,
    prepare(draft, shopping) {
      for (const { parentType, label, required, answer } of askedOf(shopping)) {
        if (required && !answer) throw new Refusal(422, `Fill in "${label}"`);
        if (!answer) continue;
        // Fields with the same label add to each other: "vegan" and then "no nuts" become "vegan,
        // no nuts". A new answers object is made each time, so tickets that started with a shared
        // one don't collect each other's answers.
        for (const target of parentType === "order" ? [draft] : draft.tickets)
          target.answers = { ...target.answers, [label]: [target.answers?.[label] ?? [], answer].flat().join(", ") };
      }
    },
  };
}

export function addCustomFieldRoutes(api: Api): void {
  joinCheckout(api.world, askingBuyers(api.world));
  addResource(api, {
    path: "events/:eventId/custom-fields",
    table: customFields,
    may: "event.manage",
    fields: BLANK,
    // Names must differ only within a group. Labels may repeat, which the rename below has to
    // allow for.
    check: ({ parentType, label, name }, { others }) => ({
      parentType: !GROUPS.includes(parentType) && "This group is not known",
      label: !label.trim() && "Required",
      name: name
        ? others.some((other) => other.parentType === parentType && other.name === name) &&
          "Another field already has this name."
        : "Required",
    }),
    onWritten({ before, after }) {
      // A field just created or removed lacks one of the two rows and has nothing to rename.
      if (!before || !after || before.label === after.label) return;
      // Answers are kept by the words: two questions that share them share their answers, too.
      const isShared = (other: typeof after) =>
        other !== after &&
        other.eventId === after.eventId &&
        other.parentType === before.parentType &&
        [before.label, after.label].includes(other.label);
      // Both labels matter. If another field still uses the old one, renaming would take its
      // answers along; if another has the new one, the answers of both would be mixed.
      if (!customFields(api.world).all(isShared).length) renameQuestion(api.world, before, after.label);
    },
    list({ rows }) {
      // A group without fields is still answered, with an empty list.
      const fieldsOf = (type: string) => (rows as CustomField[]).filter(({ parentType }) => parentType === type);
      return { data: { attributes: GROUPS.map((type) => ({ [type]: { group: { fields: fieldsOf(type) } } })) } };
    },
  });
}
