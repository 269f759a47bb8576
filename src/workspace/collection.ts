import type { Schema } from "@/kernel/api/record";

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
  /** What the server is sent of a record. An emptied value is sent as null, or the old one would stay. */
  toBody: (row: Row) => object;
  /** The text that names the kind to users, with its catalogue. */
  label: string;
  /** What users call one of the records. */
  nameOf: (row: Row) => string;
  /** The parts that come with the list only: no answer to a write, and nothing from the stream, replaces them. */
  keeps?: (keyof Row)[];
  /** The fields that are emptied when the record is deleted that the first of them names, by its kind. */
  forgets?: Record<string, (keyof Row)[]>;
  /** The rows of the demonstration, for what kinds of event it is. */
  seed?: (verticals: string[]) => Promise<Row[]>;
}

export type Collection<Row extends WorkspaceRecord> = CollectionPlan<Row>;

/** A list of an event's workspace that everybody sees and changes together, for `useCollection`. */
export const collection = <Row extends WorkspaceRecord>(plan: CollectionPlan<Row>): Collection<Row> => plan;
