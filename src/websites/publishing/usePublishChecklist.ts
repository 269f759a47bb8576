/*
 * Works out what a website still lacks before it is published, from its pages, home page blocks,
 * events, domains and ideas. The pages come first, because the blocks can't be asked for until the
 * home page is known; the other queries don't wait for each other. At an event's link the events
 * and address items are left out and their queries stay off.
 */
import { skipToken, useQuery } from "@tanstack/react-query";
import type { BuilderPlace, BuilderSection } from "../editor/panels";
import { blocksQuery, domainsQuery, pagesQuery } from "../sites/site-queries";
import { isAddressClosed } from "../sites/open-domains";
import type { Site } from "../sites/site-records";
import { useSiteEvents } from "../events/useSiteEvents";
import { useSiteIdeas } from "../ideas/useSiteIdeas";

interface ChecklistItem {
  /** Its texts are at `publish.checklist`. */
  key: "homePage" | "events" | "webAddress" | "closedAddress" | "orinIdeas";
  isDone: boolean;
  count?: number;
  /** Where it can be put right. */
  section: BuilderSection;
  place?: BuilderPlace;
}

/** What a website should have before visitors see it. An event's site has its events and its address by itself. */
export function usePublishChecklist(brandId: string, site: Site, isEnabled: boolean, isAtEventLink = false) {
  const { id: siteId, homePageId, primaryUrl } = site;
  const pages = useQuery({ ...pagesQuery(brandId, siteId), enabled: isEnabled });
  // The page named by the site wins, and a page of type "home" stands in when that id isn't among
  // the pages.
  const homePage =
    pages.data?.find(({ id }) => id === homePageId) ?? pages.data?.find(({ pageType }) => pageType === "home");
  const homeBlocks = blocksQuery(brandId, siteId, homePage?.id ?? "");
  // Until a home page is found the query has an empty page id in its key, and skipToken keeps a
  // request from being sent with it.
  const blocks = useQuery({ ...homeBlocks, queryFn: isEnabled && homePage ? homeBlocks.queryFn : skipToken });
  const events = useSiteEvents(brandId, siteId, isEnabled && !isAtEventLink);
  const domains = useQuery({ ...domainsQuery(brandId, siteId), enabled: isEnabled && !isAtEventLink });
  const ideas = useSiteIdeas(brandId, siteId, isEnabled);

  const items: ChecklistItem[] = [
    {
      key: "homePage",
      isDone: !!blocks.data?.some((block) => block.isEnabled),
      section: "pages",
      place: { pageId: homePage?.id },
    },
  ];
  if (!isAtEventLink)
    items.push(
      // All upcoming events appear by themselves, also those that are yet to come.
      { key: "events", isDone: events.source === "auto" || !!events.data?.length, section: "events" },
      isAddressClosed(site, domains.data?.domains)
        ? { key: "closedAddress", isDone: false, section: "domains" }
        : { key: "webAddress", isDone: !!primaryUrl || !!domains.data?.domains.length, section: "domains" },
    );
  const count = ideas.data?.filter(({ priority }) => priority === "high").length ?? 0;
  items.push({ key: "orinIdeas", isDone: count === 0, count, section: "ideas" });

  // Ideas are waited for like the rest, but a failure of theirs is neither reported nor retried.
  const needed = [pages, blocks, events, domains];
  return {
    items,
    isLoading: [...needed, ideas].some((query) => query.isLoading),
    isError: needed.some((query) => query.isError),
    // Queries that succeeded are left alone, so a retry repeats no more than what failed.
    retry: () => needed.filter((query) => query.isError).forEach((query) => void query.refetch()),
  };
}
