/*
 * Tells staff where a person without a ticket can buy one. If the walk-up link yields a web
 * address, the card shows it as a QR code and as text to copy; if not, a sentence says there is no
 * link. The line about the box office appears in both cases.
 */
import { Clipboard } from "@/kit/actions/Clipboard";
import { QrCode } from "@/kit/display/QrCode";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { toWebAddress } from "@/kit/values/web-address";
import { registrationWalkthrough } from "@/kit/walkthrough/definitions/site";
import type { WalkUp } from "./registration-setup";
import { useRegistrationLabels } from "./useRegistrationLabels";

/** How somebody without a ticket gets one. */
export function WalkUpsCard({ walkUp }: { walkUp: WalkUp }) {
  const { t } = useRegistrationLabels();
  // The code, the visible text and the clipboard share this one value, so they cannot differ. It
  // is also the only test for a usable link, which is why walkUp.url is not read again below.
  const address = toWebAddress(walkUp.url);
  return (
    <SurfaceCard
      className="tw:flex tw:flex-wrap tw:items-center tw:gap-5"
      data-walkthrough={registrationWalkthrough.anchors.walkUps}
    >
      {address && <QrCode value={address} size={132} ariaLabel={t("walkUps.qr")} />}
      <div className="tw:flex tw:min-w-0 tw:flex-1 tw:basis-60 tw:flex-col tw:gap-2">
        <h2 className="tw:text-base tw:font-semibold">{t("walkUps.title")}</h2>
        {address ? (
          <>
            <p>{t(walkUp.kind === "quick_buy" ? "walkUps.bodyQuickBuy" : "walkUps.bodyEventPage")}</p>
            <p className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
              <span className="tw:min-w-0 tw:wrap-anywhere">{address}</span>
              <Clipboard text={address} ariaLabel={t("walkUps.copy")} tooltipText={t("walkUps.copy")} />
            </p>
          </>
        ) : (
          <p>{t("walkUps.noLink")}</p>
        )}
        <p className="tw:text-sm tw:text-ink-soft">{t("walkUps.boxOffice")}</p>
      </div>
    </SurfaceCard>
  );
}
