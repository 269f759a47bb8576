import type { Context } from "hono";
import { links, openLink, type LinkRow } from "../../portals/links.ts";
import { refIn, type PersonRef } from "../person-ref.ts";

export const personOfLink = ({ kind, subjectId }: LinkRow): PersonRef =>
  kind === "volunteer" ? { person_kind: "volunteer", person_id: Number(subjectId) } : refIn(subjectId);

/** The link to somebody's shifts. A volunteer's own link opens them too. */
export function openShiftsLink(c: Context): LinkRow {
  const isVolunteer = !!links(c.var.world).find(`volunteer/${c.req.param("token")}`);
  return openLink(c, isVolunteer ? "volunteer" : "my-shifts");
}
