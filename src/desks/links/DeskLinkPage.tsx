/*
 * Shows the desk behind the token in the route, from loading to closing. The token makes the query
 * that TokenPage loads; once its data is there, DeskLinkBody takes over, keyed by the token so
 * that another link starts with fresh state. Where a link isn't found or has closed, the text can
 * also carry what was left unsent, since the desk itself is no longer shown.
 */
import i18next from "i18next";
import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { lazyPart } from "@/kit/lazy-part";
import { TokenPage } from "@/portals/TokenPage";
import { LeftUnsent } from "../transport/DeskOfflinePanel";
import { DeskLinkBody } from "./DeskLinkBody";
import { deskLinkQuery } from "./desk-link";

/**
 * Unsent renders this for a lead scanner. A link that isn't found tells no kind, so that page
 * shows both lists, this one and LeftUnsent.
 */
const LeadsLeftUnsent = lazyPart(
  async () => (await import("../leads/NotRecordedLeads")).LeadsLeftUnsent,
  ["eventLeads"],
);

/** What a desk that has closed couldn't send any more. */
const Unsent = ({ token, kind }: { token: string; kind?: string }) =>
  kind === "lead_scanner" ? (
    <Suspense>
      <LeadsLeftUnsent token={token} />
    </Suspense>
  ) : (
    <LeftUnsent token={token} />
  );

/** A desk that somebody without an account works from their phone. */
export function DeskLinkPage() {
  const { t } = useTranslation("eventDesks", { keyPrefix: "page" });
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={deskLinkQuery(token)}
      worksOffline
      texts={{
        loading: t("loading"),
        failed: [t("loadErrorTitle"), t("loadErrorBody")],
        notFound: [
          t("notFoundTitle"),
          <>
            {t("notFoundBody")}
            <Unsent token={token} />
            <Unsent token={token} kind="lead_scanner" />
          </>,
        ],
        // A backstage screen returns first and is the one kind without Unsent. For the others,
        // state matters to the title alone: "expired" has its own, any other state reads as
        // revoked, and a kiosk ignores it.
        closed({ state, event, desk }) {
          if (desk?.kind === "backstage_screen")
            return [i18next.t("eventSmallItems:screen.stoppedTitle"), i18next.t("eventSmallItems:screen.stoppedBody")];
          const isKiosk = desk?.kind === "kiosk";
          return [
            isKiosk
              ? i18next.t("eventRegistration:kiosk.closedTitle")
              : t(state === "expired" ? "expiredTitle" : "revokedTitle"),
            <>
              {isKiosk
                ? i18next.t("eventRegistration:kiosk.closedBody")
                : t("stoppedBody", { event: event?.name, context: event ? undefined : "unnamed" })}
              <Unsent token={token} kind={desk?.kind} />
            </>,
          ];
        },
      }}
    >
      {(page) => <DeskLinkBody key={token} token={token} page={page} />}
    </TokenPage>
  );
}
