import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { TokenPage } from "@/portals/TokenPage";
import { LeftUnsent } from "../transport/DeskOfflinePanel";
import { DeskLinkBody } from "./DeskLinkBody";
import { deskLinkQuery } from "./desk-link";

/** A desk that somebody without an account works from their phone. */
export function DeskLinkPage() {
  const { t } = useTranslation("eventDesks", { keyPrefix: "page" });
  const { t: registrationT } = useTranslation("eventRegistration", { keyPrefix: "kiosk" });
  const { t: screenT } = useTranslation("eventSmallItems", { keyPrefix: "screen" });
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
            <LeftUnsent token={token} />
          </>,
        ],
        closed({ state, event, desk }) {
          if (desk?.kind === "backstage_screen") return [screenT("stoppedTitle"), screenT("stoppedBody")];
          const isKiosk = desk?.kind === "kiosk";
          return [
            isKiosk ? registrationT("closedTitle") : t(state === "expired" ? "expiredTitle" : "revokedTitle"),
            <>
              {isKiosk
                ? registrationT("closedBody")
                : t("stoppedBody", { event: event?.name, context: event ? undefined : "unnamed" })}
              <LeftUnsent token={token} />
            </>,
          ];
        },
      }}
    >
      {(page) => <DeskLinkBody key={token} token={token} page={page} />}
    </TokenPage>
  );
}
