import { textOr } from "@/kernel/api/fallback-fields";
import { list, optional, record, text, type Infer } from "@/kernel/api/record";
import { getFormat } from "@/kernel/format/useFormat";
import { Organiser } from "@/portals/OrganiserMark";
import { tokenLinkQuery } from "@/portals/token-link";
import { BaseMap, SiteMapItem, SitePlan } from "./site-map";

/** What somebody outside the team sees of the site, by a link that was made for them. */
const SiteMapLinkView = record({
  organiser: optional(Organiser),
  event: record({ name: text, venueName: text }),
  /** The link's own. */
  name: text,
  /** Whom it is for: "emergency", "accessibility" or "supplier". */
  audience: textOr("emergency"),
  plan: optional(SitePlan),
  baseMap: optional(BaseMap),
  items: list(SiteMapItem),
  expiresAt: text,
});
export type SiteMapLinkView = Infer<typeof SiteMapLinkView>;

/** For `TokenPage`. The map follows what the event team changes. */
export const siteMapLinkQuery = (token: string) => ({
  ...tokenLinkQuery({ kind: "site-map", token, of: SiteMapLinkView }),
  refetchInterval: 60_000,
});

/** When a link to the site map ends, for whoever has it. */
export const formatLinkExpiry = (expiresAt: string, language = "en-GB"): string =>
  getFormat(language).moment(expiresAt, { dateStyle: "long", timeStyle: "short" });
