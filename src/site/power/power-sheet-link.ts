import { flag, list, number, optional, pageList, record, text, type Infer } from "@/kernel/api/record";
import { Organiser } from "@/portals/OrganiserMark";
import { tokenLinkQuery } from "@/portals/token-link";

const totals = { traders: number, amps: number, water: number };

const PowerSheet = record({
  ...totals,
  organiser: optional(Organiser),
  event: record({ name: text }),
  /** None for the sheet of the whole site. */
  zone: optional(record({ name: text, isRemoved: flag })),
  /** By zone; one without a name is of those who aren't on the site's map. */
  groups: pageList(
    record({
      ...totals,
      name: optional(text),
      rows: list(record({ trader: text, pitch: optional(text), amps: optional(number), water: flag })),
    }),
  ),
  generatedAt: text,
  expiresAt: optional(text),
});
export type PowerSheet = Infer<typeof PowerSheet>;

/** For `TokenPage`. */
export const powerSheetQuery = (token: string) => tokenLinkQuery({ kind: "power-sheet", token, of: PowerSheet });
