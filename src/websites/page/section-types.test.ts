/*
 * Holds the tables of sections and collections against the English texts, so that a new section,
 * group, field or option can't go without its name.
 */
import { expect, test } from "vitest";
import texts from "../../../locales/en-GB/websiteBuilder.json";
import { COLLECTION_TYPES } from "./collection-types";
import { SECTION_GROUPS, SECTION_TYPES, type SectionType } from "./section-types";

test("every section, entry and field has its name", () => {
  const { sections, blockEditor } = texts.editor;
  const types = Object.entries<SectionType>(SECTION_TYPES);
  expect(Object.keys(sections.names).toSorted()).toEqual(types.map(([name]) => name).toSorted());
  // Unlike the section names, the groups must stand in the same order in both places.
  expect(Object.keys(sections.groups)).toEqual(SECTION_GROUPS);

  const fields = [...types.map(([, type]) => type), ...Object.values(COLLECTION_TYPES)].flatMap((type) => type.fields);
  const labels = fields.flatMap(({ labelKey, options = [] }) => [
    labelKey,
    ...options.map((option) => option.labelKey),
  ]);
  const ofRows = types
    .flatMap(([, { rows }]) => rows?.fields ?? [])
    .map(({ labelKey }) => labelKey.replace("fields.", ""));
  // Comparing the missing keys with an empty list makes a failure name them.
  expect([...labels, ...ofRows].filter((key) => !(key in blockEditor.fields))).toEqual([]);
});
