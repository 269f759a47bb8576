/*
 * Turns the API's loose answer about an event's custom fields into typed groups, checks drafts and
 * writes them back. Reading goes through `parseCustomFieldGroups`, which normalises each field and
 * notes its group's type on it; validation later finds the field's siblings by that type. Saving
 * posts a field without an id and otherwise patches only what differs from the saved one. Query
 * and writes build on the same path, so a refresh of that path reaches the cached groups.
 */
import { anyRecord } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { field, flag, id, mainList, number, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { changesOf, withEdits } from "@/kernel/form/form-values";
import type { Attempt } from "@/kernel/form/useWrite";
import { slugify } from "@/kit/values/slug";

// prettier-ignore
export const FIELD_TYPES = [
  "text", "textarea", "number", "email", "phone", "date", "checkbox", "radio", "select", "multiSelect", "file",
];
/**
 * `as const` keeps the names as literal types, so each can serve as a key of `CustomField`.
 */
export const TOGGLES = ["required", "enabled", "visible", "editable"] as const;
const FIRST_GROUPS = ["order", "ticket"];

export const hasOptions = (type: string): boolean => ["radio", "select", "multiSelect"].includes(type);

/**
 * Null or undefined counts as on; any other value is left to `flag`.
 */
const onUnlessOff = field((value) => value == null || parse(flag, value));

/**
 * A default value sent as a list is cut down to its first entry. An option may come as a record or
 * as a bare value: { value: "M" } and "M" both end up as { value: "M" }.
 */
const SentField = record({
  id,
  type: text,
  label: text,
  name: text,
  defaultValue: field((value) => readText(Array.isArray(value) ? value[0] : value) ?? ""),
  order: number,
  options: field((sent) => readList(sent).map((one) => ({ value: readText(readRecord(one).value ?? one) ?? "" }))),
  required: flag,
  enabled: onUnlessOff,
  visible: onUnlessOff,
  editable: flag,
});

/** `parentType` is its group's type. A new field has no id. */
export type CustomField = Infer<typeof SentField> & { parentType: string };

export interface CustomFieldGroup {
  type: string;
  fields: CustomField[];
}

/** Orders and tickets come first, also where they have no fields yet. */
export function parseCustomFieldGroups(resource: unknown): CustomFieldGroup[] {
  // Flattens the records into pairs of group type and content. A Map keeps a key's first position
  // when a later pair replaces its value, so sent "venue" and "ticket" groups come out as order,
  // ticket, venue, with the sent content in ticket.
  const sent = parse(mainList(anyRecord), readRecord(resource).attributes).flatMap(Object.entries);
  const groups = new Map<string, unknown>([...FIRST_GROUPS.map((type) => [type, {}] as const), ...sent]);
  return [...groups].map(([type, held]) => ({
    type,
    fields: readList(readRecord(readRecord(held).group).fields)
      .map((one) => ({ ...parse(SentField, one), parentType: type }))
      .toSorted((one, other) => one.order - other.order),
  }));
}

/**
 * The order is one above the highest in the group: orders 2 and 5 give 6, and an empty group gives
 * 1 thanks to the 0 in `Math.max`. The id used for parsing is dropped afterwards, which makes
 * `saveCustomField` create the field.
 */
export const newField = ({ type, fields }: CustomFieldGroup): CustomField => ({
  ...parse(SentField, { id: "new", type: "text", order: Math.max(0, ...fields.map(({ order }) => order)) + 1 }),
  id: "",
  parentType: type,
});

/** "Any access needs?" as "anyAccessNeeds"; "" where no letters of a name are left. */
export const nameOfLabel = (label: string): string =>
  slugify(label.replaceAll(/\d/g, " "), " ").replace(/ (.)/g, (_, letter: string) => letter.toUpperCase());

/** The keys of the problems' texts, by field. */
export function validateCustomField(draft: CustomField, groups: CustomFieldGroup[]): Record<string, string> {
  const problems: Record<string, string> = {};
  if (hasOptions(draft.type)) {
    const values = draft.options.map(({ value }) => value.trim()).filter(Boolean);
    if (!values.length) problems.options = "atLeastOneOption";
    // Duplicates are found regardless of case and outer spaces: "Red" and "red " leave two values
    // but a set of one. The default value, in contrast, must match a trimmed option exactly, case
    // included.
    if (new Set(values.map((value) => value.toLowerCase())).size < values.length) problems.options = "duplicateOptions";
    if (draft.defaultValue && !values.includes(draft.defaultValue)) problems.defaultValue = "invalidDefaultValue";
  }
  if (/[\d\s]/.test(draft.name)) problems.name = "invalid";
  const siblings = groups.find(({ type }) => type === draft.parentType)?.fields ?? [];
  // Names must be unique within the group only. The field itself is skipped by its id, and this
  // problem replaces "invalid" if both apply.
  if (siblings.some((other) => other.id !== draft.id && other.name === draft.name)) problems.name = "uniqueFieldName";
  return problems;
}

export const customFieldsPath = (eventId: string) => `events/${eventId}/custom-fields`;

export const customFieldsQuery = (eventId: string) =>
  recordQuery({ path: customFieldsPath(eventId), of: field(parseCustomFieldGroups) });

/**
 * Both sides of the comparison in `saveCustomField` pass through here, so outer spaces in a label
 * or option don't count as a change. A type without options sends an empty list, which clears the
 * options left from an earlier type.
 */
function attributesOf({ id: _, ...draft }: CustomField) {
  const options = draft.options.map(({ value }) => ({ value: value.trim() })).filter(({ value }) => value);
  return { ...draft, label: draft.label.trim(), options: hasOptions(draft.type) ? options : [] };
}

export async function saveCustomField(
  eventId: string,
  { values, saved }: Record<"values" | "saved", CustomField>,
  attempt: Attempt,
) {
  const path = customFieldsPath(eventId);
  if (!values.id) return apiClient.post(path, { data: { attributes: attributesOf(values) } }, attempt);
  const attributes = changesOf(attributesOf(saved), attributesOf(values));
  // Nothing has changed, so no request is sent.
  if (!Object.keys(attributes).length) return undefined;
  if (attributes.options) {
    // The options travel as one list, so the user's edits are put onto the list as the server has
    // it now; `staleTime: 0` keeps the cache from answering. If the field is no longer found
    // there, the saved one serves as the base.
    const groups = await queryClient.fetchQuery({ ...customFieldsQuery(eventId), staleTime: 0 });
    const now = groups.flatMap(({ fields }) => fields).find(({ id }) => id === values.id) ?? saved;
    attributes.options = withEdits(attributesOf(now), attributesOf(saved), attributesOf(values)).options;
  }
  return apiClient.patch(`${path}/${values.id}`, { data: { attributes } }, attempt);
}

export const deleteCustomField = (eventId: string, { id: fieldId }: CustomField) =>
  apiClient.delete(`${customFieldsPath(eventId)}/${fieldId}`);
