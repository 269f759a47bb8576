import type { CustomField } from "../../../src/events/settings/custom-fields/custom-fields.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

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

export function addCustomFieldRoutes(api: Api): void {
  addResource(api, {
    path: "events/:eventId/custom-fields",
    table: customFields,
    may: "event.manage",
    fields: BLANK,
    check: ({ parentType, label, name }, { others }) => ({
      parentType: !GROUPS.includes(parentType) && "This group is not known",
      label: !label.trim() && "Required",
      name: name
        ? others.some((other) => other.parentType === parentType && other.name === name) &&
          "Another field already has this name."
        : "Required",
    }),
    list({ rows }) {
      const fieldsOf = (type: string) => (rows as CustomField[]).filter(({ parentType }) => parentType === type);
      return { data: { attributes: GROUPS.map((type) => ({ [type]: { group: { fields: fieldsOf(type) } } })) } };
    },
  });
}
