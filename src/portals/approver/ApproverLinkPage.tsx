/*
 * Takes the token from the route and gives the approver's query and the texts to `TokenPage`,
 * which hands the loaded page on to `Requests`.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { OrganiserContact } from "../page/OrganiserContact";
import { TokenPage } from "../TokenPage";
import { approverLinkQuery } from "./approver-link";
import { Requests } from "./Requests";

/** Somebody outside the team approves or declines what waits for them. */
export function ApproverLinkPage() {
  const { t } = useTranslation("eventApproverLink", { keyPrefix: "page" });
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={approverLinkQuery(token)}
      texts={{
        loading: t("loading"),
        failed: [t("loadErrorTitle"), t("loadErrorBody")],
        notFound: [t("notFoundTitle"), t("notFoundBody")],
        // Any state but `expired` gets the revoked title. The event can be missing here, and the
        // body then uses its `unnamed` context instead of a gap.
        closed: ({ state, organiser, event }) => [
          t(state === "expired" ? "expiredTitle" : "revokedTitle"),
          <>
            {t("stoppedBody", { event: event?.name, context: event ? undefined : "unnamed" })}
            <OrganiserContact organiser={organiser} />
          </>,
        ],
      }}
    >
      {(page) => <Requests token={token} page={page} />}
    </TokenPage>
  );
}
