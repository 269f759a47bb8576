/*
 * Offers a search field that goes to the chosen hub and keeps no choice of its own. The typed text
 * is sent to the server through the shared query cache, and the matches become options whose value
 * is the path to open. Since the value stays empty, the field is ready for the next search after
 * each jump.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { queryClient } from "@/kernel/cache/query-client";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { hubsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { hubPath } from "../hub-ref";
import { hubSearchQuery, refOf } from "./hubs";

/**
 * Used twice: the field gets it as its minimum, and the search checks it again before asking the
 * server.
 */
const SHORTEST = 2;

/** Leads from one hub to another by its name. */
export function HubSearch({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "common" });
  const navigate = useNavigate();
  return (
    <SearchSelect
      isSearchable
      isDropdownSearchable={false}
      size="sm"
      className="tw:w-60 tw:max-w-full tw:print:hidden"
      ariaLabel={t("search")}
      placeholder={t("search")}
      noOptionsMessage={t("noMatches")}
      data-walkthrough={hubsWalkthrough.anchors.search}
      minSearchLength={SHORTEST}
      searchDelay={200}
      value=""
      onChange={(path) => path && void navigate(path)}
      source={{
        key: ["hub-search", eventId],
        async search(text) {
          if (text.length < SHORTEST) return { options: [], hasMore: false };
          const matches = await queryClient.fetchQuery(hubSearchQuery(eventId, text));
          // A match that refOf can't turn into a hub has no page to lead to, so it gives an empty
          // array and drops out of the options.
          const options = matches.flatMap((match) => {
            const ref = refOf(match);
            const label = [match.name, match.detail].filter(Boolean).join(" · ");
            return ref ? { value: hubPath(eventId, ref), label } : [];
          });
          return { options, hasMore: false };
        },
      }}
    />
  );
}
