// What a pack may hold, and whom it may go to. The platform keeps to the same limits.
export const PACK_AUDIENCES = ["performers", "traders", "suppliers", "crew", "volunteers", "outside_teams"] as const;

export const PART_KINDS = ["file", "note", "day_sheet", "contract", "rider"] as const;

export const MOST_PARTS = 20;
export const MOST_LINK_DAYS = 365;
/** In one sending. */
export const MOST_PEOPLE = 200;

/** What is each person's own, with those who have such a thing. All else is for everybody. */
const OWN: Record<string, readonly string[]> = {
  theirs: ["performers", "crew"],
  contract: ["performers", "traders", "suppliers"],
  rider: ["performers"],
};

interface Part {
  kind: string;
  documentId?: string | null;
  body?: string;
  sheetScope?: string;
  scopeId?: string | null;
}

export const hasOwn = (what: string, audience: string): boolean => OWN[what]?.includes(audience) ?? true;

export const isForAudience = ({ kind, sheetScope }: Part, audience: string): boolean =>
  hasOwn(kind === "day_sheet" ? (sheetScope ?? "") : kind, audience);

interface PackForm {
  name: string;
  audience: string;
  linkDays: number | null;
  items: Part[];
}

function problemOf(part: Part, audience: string): string | undefined {
  const { kind, documentId, body, sheetScope, scopeId } = part;
  if (!isForAudience(part, audience)) return "notForAudience";
  if (kind === "file" && !documentId) return "fileRequired";
  if (kind === "note" && !body?.trim()) return "noteRequired";
  return kind === "day_sheet" && sheetScope !== "theirs" && !scopeId ? "scopeRequired" : undefined;
}

/** The codes of what is wrong, of the pack as a whole and of each of its parts. */
export function validateDocumentPack({ name, audience, linkDays, items }: PackForm) {
  const isDayCount = Number.isInteger(linkDays) && linkDays! >= 1 && linkDays! <= MOST_LINK_DAYS;
  return {
    form: [
      !name.trim() && "nameRequired",
      !isDayCount && "linkDaysInvalid",
      items.length > MOST_PARTS && "tooManyItems",
    ].filter((code) => code !== false),
    parts: items.map((part) => problemOf(part, audience)),
  };
}
