import type { Site, SitePage } from "../sites/site-records";

/** The page that opens at the site's own address. */
export const homePageOf = ({ homePageId }: Pick<Site, "homePageId">, pages: SitePage[]): SitePage | undefined =>
  pages.find(({ id }) => id === homePageId) ?? pages.find(({ pageType }) => pageType === "home") ?? pages[0];
