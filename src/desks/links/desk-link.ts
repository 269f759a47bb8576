import { isPassingFailure } from "@/kernel/api/failures";
import { flag, id, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { Organiser } from "@/portals/OrganiserMark";
import { tokenLinkQuery } from "@/portals/token-link";

const DeskLinkPageData = record({
  organiser: optional(Organiser),
  event: record({ name: text, timezone: text }),
  desk: record({
    kind: text,
    name: text,
    canOverride: flag,
    servicePoint: text,
    /** A staff gate's; none for the site's entrance. */
    zone: optional(record({ id, name: text })),
    /** A calendar's; none for every stage. */
    stage: optional(record({ name: text })),
    /** The one whose door it is. */
    session: optional(record({ id })),
    expiresAt: moment,
  }),
});
export type DeskLinkPageData = Infer<typeof DeskLinkPageData>;

export const deskLinkQuery = (token: string) => ({
  ...tokenLinkQuery({
    kind: "desk",
    token,
    of: DeskLinkPageData,
    closedCatalogues: { kiosk: "eventRegistration", backstage_screen: "eventSmallItems" },
  }),
  // A screen above a stage starts again before its server does, and nobody is there to press "Try again".
  refetchInterval: ({ state: { error } }: { state: { error: unknown } }) =>
    !!error && isPassingFailure(error) && 15_000,
});
