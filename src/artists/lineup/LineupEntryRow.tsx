/*
 * Draws one entry of the line-up as a list item, with its set time, its open points and the switch
 * that shows or hides it. It keeps no state: the checkbox, the switch and the button report to the
 * parent, and the next props decide what is drawn. Without `canManage` there is no checkbox, the
 * switch is locked and the button offers to view instead of edit.
 */
import { useTranslation } from "react-i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Toggle } from "@/kit/inputs/Toggle";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { toSafeAddress } from "@/kit/values/web-address";
import { labelled } from "@/kit/values/labelled";
import { isToCome } from "../event-clock";
import { writeSetTime } from "./change-email";
import type { LineupEntry } from "./lineup";

interface LineupEntryRowProps {
  entry: LineupEntry;
  locale: string;
  timezone: string;
  canManage: boolean;
  isSelected: boolean;
  onSelect: () => void;
  /**
   * Gets the state that is wanted. The switch is drawn from `entry.isPublic`, so the parent can
   * ask a question first and leave the entry as it is.
   */
  onToggle: (isPublic: boolean) => void;
  /**
   * Also called for those who may only read, so the parent has to choose between the form and the
   * plain view.
   */
  onEdit: () => void;
}

export function LineupEntryRow(props: LineupEntryRowProps) {
  const { entry, locale, timezone, canManage, isSelected, onSelect, onToggle, onEdit } = props;
  const { t } = useTranslation("eventLineup");
  const { name, sets, announceAt, bio, bioDraftStatus } = entry;
  const [first, ...others] = sets;
  // Written for each entry, but used only in the note on a moment that is still to come.
  const when = getFormat(locale).moment(announceAt, { timeZone: timezone });
  // Only the first set is written out, in the order given, and the rest are counted: three sets
  // give the time of the first and a count of 2. An entry without sets gets the same words that
  // are handed to `writeSetTime` for a set without a time.
  const times = [
    first ? writeSetTime(first, locale, t("row.noSetTime")) : t("row.noSetTime"),
    others.length > 0 && t("row.moreSets", { count: others.length }),
  ];
  // At most one of the last three applies to a missing biography: while a draft is queued or
  // ready, its note stands in for the one that says there is none. An entry that has a biography
  // can still show a draft's note.
  const notes = [
    isToCome(announceAt) && t("row.announces", { when }),
    bioDraftStatus === "queued" && t("row.orinWriting"),
    bioDraftStatus === "ready" && t("row.orinBioReady"),
    !bio && !["queued", "ready"].includes(bioDraftStatus) && t("row.noBio"),
  ].filter(Boolean);
  return (
    <li className="tw:flex tw:items-start tw:gap-3 tw:border-t tw:border-line tw:px-4 tw:py-3 tw:first:border-0">
      {canManage && (
        <TwCheckbox
          checked={isSelected}
          aria-label={t("row.select", { name })}
          className="tw:mt-2.5"
          onChange={onSelect}
        />
      )}
      <InlineAvatar ariaHidden name={name} imageUrl={toSafeAddress(entry.imageUrl)} size={40} />
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-x-4 tw:gap-y-2 tw:md:flex-row tw:md:items-center">
        <div className="tw:min-w-0 tw:grow">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
            <span className="tw:font-medium tw:text-ink tw:wrap-anywhere">{name}</span>
            {entry.isHeadline && <Badge size="small" variant="orin" text={t("row.headliner")} />}
            {entry.subjectKind === "session" && <Badge size="small" text={t("row.session")} />}
          </div>
          <div className="tw:text-sm tw:text-ink-soft">{times.filter(Boolean).join(" ")}</div>
          {notes.length > 0 && <div className="tw:text-sm tw:text-ink-soft">{notes.join(" · ")}</div>}
        </div>
        <div className="tw:flex tw:shrink-0 tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-2">
          <Toggle
            checked={entry.isPublic}
            disabled={!canManage}
            onText={t("row.shown")}
            offText={t("row.hidden")}
            aria-label={t("row.show", { name })}
            data-confirms
            className="tw:md:w-40"
            onChange={(_, isOn) => onToggle(isOn)}
          />
          <Button
            size="sm"
            variant="tertiary"
            aria-label={labelled(t(canManage ? "row.edit" : "row.view"), name)}
            onClick={onEdit}
          >
            {t(canManage ? "row.edit" : "row.view")}
          </Button>
        </div>
      </div>
    </li>
  );
}
