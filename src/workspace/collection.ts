import { toSnakeCase, type Schema } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";

export interface WorkspaceRecord {
  /** Until the server has given one, an id of the page's own. */
  id: string;
  version: number;
}

interface CollectionPlan<Row extends WorkspaceRecord> {
  /** Below `event/:id/`. */
  path: string;
  /** The word for these records in the event's live stream, in presence, owners and histories. */
  kind: string;
  of: Schema<Row>;
  /**
   * What the server is sent of a record, where that isn't all its fields in snake case. An emptied value is sent as null,
   * or the old one would stay, and the id of another record as a number.
   */
  toBody?: (row: Row) => object;
  /** Fields that a screen gives a change along only to show them at once: the server works them out. */
  shownOnly?: (keyof Row)[];
  /** The text that names the kind to users, with its catalogue. */
  label: string;
  /** The catalogue whose `errors` say why a change was refused, where the section has words of its own. */
  errors?: string;
  /** What users call one of the records. */
  nameOf: (row: Row) => string;
  /** The parts that come with the list only: no answer to a write, and nothing from the stream, replaces them. */
  keeps?: (keyof Row)[];
  /** The server doesn't count its changes, so the last word on one holds. */
  isUnversioned?: boolean;
  /** By the kind of another record: the field that names one, and those that mean nothing without it. */
  refersTo?: Record<string, (keyof Row)[]>;
  /**
   * The kinds of other records from which the server works out a part of these: with them, the list is read again. So it
   * is with its own kind, where the stream tells less of a record than the list.
   */
  follows?: string[];
  /** In milliseconds: the stream doesn't tell of these records, so whoever looks at the list has it read again. */
  readEvery?: number;
  /** The demonstration has no examples of these records: they are the server's there too. */
  isAlwaysLive?: boolean;
  /** For a list that the server gives in parts of this size at most: all of them are read. */
  pageSize?: number;
}

export type Collection<Row extends WorkspaceRecord> = CollectionPlan<Row> &
  Required<Pick<CollectionPlan<Row>, "toBody">>;

/** A list of an event's workspace that everybody sees and changes together, for `useCollection`. */
export function collection<Row extends WorkspaceRecord>(plan: CollectionPlan<Row>): Collection<Row> {
  const kept = new Set<PropertyKey>(["id", "version", ...(plan.keeps ?? [])]);
  const toBody = (row: Row) =>
    toServerBody(Object.fromEntries(Object.entries(row).filter(([name]) => !kept.has(name))));
  return { toBody, ...plan };
}

/** The same values as the server takes them. */
export const toServerBody = (values: object): Record<string, unknown> =>
  toSnakeCase(Object.fromEntries(Object.entries(values).map(([name, value]) => [name, toServerValue(name, value)])));

const toServerValue = (name: string, value: unknown) =>
  name.endsWith("Id") && typeof value === "string" ? toServerId(value) : value === "" ? null : value;
