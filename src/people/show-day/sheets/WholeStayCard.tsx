/*
 * Draws a stay in two parts: what has changed since the act last looked, then all items grouped by
 * day. The changes and the items are separate lists joined by key, and ChangeLine words each
 * change with the help of its item. The audience picks the wording of the changes, and just the
 * team is told when there are none or when the act has never looked.
 */
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import type { StayChange, StayItem, WholeStay } from "../../day-sheet";
import { useSmallItemsLabels } from "../../useSmallItemsLabels";
import { itemsByDay } from "./stay-days";
import { useStayWords } from "./useStayWords";

interface WholeStayCardProps {
  stay: WholeStay;
  /** The act itself, or the event's team. */
  audience: "act" | "team";
}

/** An act's trip, day by day, with what has changed since the act last looked. */
export function WholeStayCard({ stay: { items, changes, lastSeenAt }, audience }: WholeStayCardProps) {
  // These labels do the formatting of days, clock times and instants, so no date is formatted by
  // hand below.
  const { t, dayLabel, clockLabel, instantLabel } = useSmallItemsLabels();
  const { titleOf, detailsOf } = useStayWords();
  // Worked out even when the act has never looked. The team's line without changes tests
  // lastSeenAt itself and then uses a text without this value.
  const when = instantLabel(lastSeenAt);
  // A day's section is keyed by its place because the day can be missing, in which case the
  // heading says there is no date. An item without a clock time gets a dash, which keeps the
  // column in line.
  return (
    <Card
      title={t("stay.title")}
      icon="airplane"
      data-walkthrough="em-whole-stay"
      className="tw:break-inside-avoid"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {changes.length > 0 && (
        <Callout>
          <b className="tw:font-semibold">
            {audience === "act"
              ? t("stay.changesForAct", { when })
              : t("stay.changesForTeam", { count: changes.length, when })}
          </b>
          {changes.map((change) => (
            <ChangeLine key={change.key} change={change} item={items.find(({ key }) => key === change.key)} />
          ))}
        </Callout>
      )}
      {audience === "team" && !changes.length && (
        <p className="tw:text-sm tw:text-ink-soft">
          {lastSeenAt ? t("stay.noChanges", { when }) : t("stay.neverSeen")}
        </p>
      )}
      {!items.length && <p className="tw:text-ink-soft">{t("stay.empty")}</p>}
      {itemsByDay(items).map(([day, ofDay], place) => (
        <section key={place}>
          <h3 className="tw:text-sm tw:font-semibold">{day ? dayLabel(day) : t("stay.noDate")}</h3>
          <ul className="tw:divide-y tw:divide-line">
            {ofDay.map((item) => (
              <li key={item.key} className="tw:flex tw:gap-3 tw:py-2">
                <span className="tw:min-w-12 tw:shrink-0 tw:whitespace-nowrap tw:tabular-nums">
                  {clockLabel(item.startsAt) || "—"}
                </span>
                <div className="tw:min-w-0 tw:wrap-anywhere">
                  {titleOf(item)}
                  <div className="tw:text-sm tw:text-ink-soft tw:empty:hidden">{detailsOf(item).join(" · ")}</div>
                </div>
              </li>
            ))}
          </ul>
        </section>
      ))}
    </Card>
  );
}

/**
 * The item is undefined when nothing in the stay has the change's key, as happens with something
 * that was removed.
 */
function ChangeLine({ change, item }: { change: StayChange; item?: StayItem }) {
  const { t, dayTimeLabel } = useSmallItemsLabels();
  const { titleOf, changesOf } = useStayWords();
  // The current item gives the title where there is one. Otherwise the change has to carry enough
  // to be named by itself.
  const title = titleOf(item ?? change);
  const when = dayTimeLabel(change.startsAt);
  // An act may have played twice.
  const what = change.change === "removed" ? [title, when].filter(Boolean).join(", ") : title;
  // The kind of change picks the text, so each kind needs its own entry under "stay". Several
  // changed details end up in one line, parted by semicolons.
  return <p>{t(`stay.${change.change}`, { what, when, changes: changesOf(change).join("; ") })}</p>;
}
