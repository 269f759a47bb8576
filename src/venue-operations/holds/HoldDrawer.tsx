/*
 * Shows one hold in a drawer, with its facts, its history and the buttons for what can be done
 * with it. A single query by brand and hold id feeds all of them, so the footer and the body speak
 * of the same loaded record. The actions come from useHoldActions, and so do the dialogs that they
 * open, which are drawn beside the drawer and not inside its body.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useVenueWork } from "../work/venue-work";
import { HoldBadge } from "./HoldBadge";
import { holdQuery, type HoldDetail } from "./holds";
import { useHoldActions } from "./useHoldActions";
import { useHoldTexts } from "./useHoldTexts";

export function HoldDrawer({ holdId, onClose }: { holdId: string; onClose: () => void }) {
  const { t } = useTranslation("venueOps");
  const hold = useQuery(holdQuery(useVenueWork().brandId, holdId));
  const { actionsOf, dialogs } = useHoldActions();
  // The first action becomes the main button and the rest go to the secondary ones, so the order
  // that actionsOf returns decides what is most prominent. Before the hold has loaded, or when
  // actionsOf returns an empty list, main is undefined and there is no footer content.
  const [main, ...others] = hold.data ? actionsOf(hold.data) : [];
  return (
    <>
      <Drawer
        open
        isBodyTabStop
        title={t("holds.detail.title")}
        panelClassName="tw:w-[560px]"
        className="tw:flex tw:flex-col tw:gap-5"
        onClose={onClose}
        footer={
          main && (
            <>
              <SecondaryActions actions={others} />
              <Button onClick={main.onClick}>{main.label}</Button>
            </>
          )
        }
      >
        <LoadState of={hold} failedTitle={t("errors.load")}>
          {(detail) => (
            <>
              <HoldFacts hold={detail} />
              <HoldHistory hold={detail} />
            </>
          )}
        </LoadState>
      </Drawer>
      {dialogs}
    </>
  );
}

/**
 * Lines without a value are left out, so a hold with no times, event or contact shows just its
 * name, badge, space and dates.
 */
function HoldFacts({ hold }: { hold: HoldDetail }) {
  const format = useFormat();
  const { t } = useTranslation("venueOps", { keyPrefix: "holds.detail" });
  const { namesOf, deadlineOf } = useHoldTexts();
  const { holdFor, status, expiresOn, startTime, endTime, contactName, contactEmail, eventName } = hold;
  // Blank parts are dropped before joining: with an email alone the text is that email without a
  // comma, and with neither it is an empty string, which hides the line.
  const contact = [contactName, contactEmail].filter(Boolean).join(", ");
  const times = format.clockRange(startTime, endTime);
  // One value serves both deadline lines, because deadlineOf picks respondBy for a challenged hold
  // and expiresOn for one in status "hold". The lines exclude each other by status.
  const when = deadlineOf(hold);
  return (
    <div className="tw:flex tw:flex-col tw:gap-1 tw:wrap-anywhere">
      <div className="tw:mb-1 tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <h3 className="tw:text-lg tw:font-semibold">{holdFor}</h3>
        <HoldBadge hold={hold} />
      </div>
      <span>{t("where", namesOf(hold))}</span>
      {times && <span>{times}</span>}
      {eventName && <span>{eventName}</span>}
      {status === "challenged" && <span>{t("challengedUntil", { when })}</span>}
      {status === "hold" && expiresOn && <span>{t("expires", { when })}</span>}
      {contact && <span>{t("contact", { contact })}</span>}
    </div>
  );
}

/**
 * Lists the latest entry first. toReversed makes a copy, which matters because the array belongs
 * to the cached query result and must not be reordered in place.
 */
function HoldHistory({ hold: { history } }: { hold: HoldDetail }) {
  const { t } = useTranslation("venueOps");
  const format = useFormat();
  const { rankText } = useHoldTexts();
  // Partial makes a lookup possibly undefined, so an actorKind other than these two falls through
  // to the text with the person's name.
  const actors: Partial<Record<string, string>> = { orin: t("shared.byOrin"), system: t("shared.byKestrune") };
  return (
    <Part title={t("shared.history")}>
      {history.length ? (
        <Timeline ariaLabel={t("shared.history")}>
          {history.toReversed().map(({ kind, rank, at, actorKind, actorName }, place) => (
            <TimelineItem
              key={place}
              title={t(`holds.history.${kind}`, { rank: rankText(rank) })}
              timestamp={format.moment(at)}
              meta={actors[actorKind] ?? t("shared.byPerson", { name: actorName })}
            />
          ))}
        </Timeline>
      ) : (
        <EmptyState title={t("shared.noHistory")} description={t("shared.noHistoryHint")} />
      )}
    </Part>
  );
}
