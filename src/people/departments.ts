import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const DepartmentMember = record({
  id,
  personKind: text,
  personId: text,
  name: text,
  role: optional(text),
  email: optional(text),
  phone: optional(text),
  isLead: optional(flag),
  version: number,
});

export type DepartmentMember = Infer<typeof DepartmentMember>;

const Department = record({
  id,
  /** The word by which cues name it; it never changes. */
  key: text,
  name: text,
  /** A built-in department, whose name is shown in the viewer's language. */
  isDefaultName: flag,
  colour: textOr("#bbbff4"),
  description: optional(text),
  members: list(DepartmentMember),
  version: number,
});
export type Department = Infer<typeof Department>;

/** The teams on site, each with its own day sheet. */
export const departments = collection({
  path: "show-day/departments",
  kind: "department",
  follows: ["crew", "volunteer"],
  isAlwaysLive: true,
  of: Department,
  toBody: ({ name, colour, description }) => ({
    name: name.trim(),
    colour,
    description: description?.trim() || null,
  }),
  label: "eventManagement:records.department",
  errors: "eventShowDay",
  nameOf: ({ name }) => name,
});
