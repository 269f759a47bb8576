import type { Context } from "hono";
import { links, openLink, type LinkRow } from "../../portals/links.ts";
import type { PersonRef } from "../person-ref.ts";

export function personOfLink({ kind, subjectId }: LinkRow): PersonRef {
  if (kind === "volunteer") return { person_kind: "volunteer", person_id: Number(subjectId) };
  const [personKind, id] = subjectId.split(":");
  return { person_kind: personKind as PersonRef["person_kind"], person_id: Number(id) };
}

/** The link to somebody's shifts. A volunteer's own link opens them too. */
export function openShiftsLink(c: Context): LinkRow {
  const isVolunteer = !!links(c.var.world).find(`volunteer/${c.req.param("token")}`);
  return openLink(c, isVolunteer ? "volunteer" : "my-shifts");
}
