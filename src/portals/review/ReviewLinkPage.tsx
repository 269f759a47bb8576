/*
 * Renders the page behind a review link. The token from the route goes both into the query that
 * TokenPage runs and into Applications, which appears once TokenPage has a page to hand over. The
 * texts cover loading, failure, an unknown link and a closed one.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { OrganiserContact } from "../page/OrganiserContact";
import { TokenPage } from "../TokenPage";
import { reviewLinkQuery } from "./review-link";
import { Applications } from "./Applications";

/** Somebody outside the team scores an event's applications. */
export function ReviewLinkPage() {
  const { t } = useTranslation("eventApplications");
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={reviewLinkQuery(token)}
      texts={{
        loading: t("reviewPage.loading"),
        failed: [t("states.errorTitle"), t("reviewPage.loadError")],
        notFound: [t("reviewPage.notFoundTitle"), t("reviewPage.notFoundBody")],
        // Any state but "expired" gets the title for stopped. The event can be absent here, and
        // the context "unnamed" then picks a body text that needs no name.
        closed: ({ state, organiser, event }) => [
          t(state === "expired" ? "reviewPage.expiredTitle" : "reviewPage.stoppedTitle"),
          <>
            {t("reviewPage.stoppedBody", { event: event?.name, context: event ? undefined : "unnamed" })}
            <OrganiserContact organiser={organiser} />
          </>,
        ],
      }}
    >
      {(page) => <Applications token={token} page={page} />}
    </TokenPage>
  );
}
