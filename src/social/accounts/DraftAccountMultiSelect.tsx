/*
 * Lists accounts as checkboxes and reports each change as a complete new list of ids; the
 * selection itself belongs to the caller. The rows join the accounts on offer with chosen ids that
 * are no longer among them. A limit stops further choices, while an account that can't take the
 * post's kind of media is only marked once chosen.
 */
import { useTranslation } from "react-i18next";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { takesMediaKind } from "../media-kinds";
import { socialAccountOptionLabel, type NamedAccount } from "./social-accounts";
import { PlatformBadge } from "./SocialBadges";

interface DraftAccountMultiSelectProps {
  accounts: readonly (NamedAccount & { id: number })[];
  value: readonly number[];
  onChange: (accountIds: number[]) => void;
  /**
   * Counts every id in `value`, also those of accounts that are gone, so these use up places until
   * they are taken off.
   */
  maxSelected: number;
  mediaKind: string;
  disabled?: boolean;
}

/** The accounts that a post goes to. Its texts stand in the `socialPublish` catalogue. */
export function DraftAccountMultiSelect(props: DraftAccountMultiSelectProps) {
  const { accounts, value, onChange, maxSelected, mediaKind, disabled } = props;
  const { t } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const { t: social } = useTranslation("social");
  // `isUnable` is worked out anew on each render, so changing the media kind can put a warning on
  // an account chosen earlier.
  const known = accounts.map((account) => ({
    ...account,
    label: socialAccountOptionLabel(account, social),
    isUnable: !takesMediaKind(account.platform, mediaKind),
  }));
  // An account that went away must still come off the post.
  const gone = value.filter((id) => !accounts.some((account) => account.id === id));
  // With accounts 3 and 5 and the value [3, 9], the rows are 3, 5 and 9. The empty platform keeps
  // a badge from being drawn for 9.
  const rows = [...known, ...gone.map((id) => ({ id, platform: "", label: t("accountGone"), isUnable: false }))];
  // Makes a new array each time, as `value` is read-only. Ticking 5 turns [3, 9] into [3, 9, 5];
  // unticking 3 then leaves [9, 5].
  const toggle = (id: number, isChosen: boolean) =>
    onChange(isChosen ? value.filter((each) => each !== id) : [...value, id]);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <p aria-live="polite" className="tw:text-sm tw:text-ink-soft">
        {t("accountsSelectedCount", { count: value.length, max: maxSelected })}
      </p>
      <ul className="tw:flex tw:max-h-56 tw:flex-col tw:overflow-y-auto tw:rounded-control tw:border tw:border-line">
        {rows.map(({ id, platform, label, isUnable }) => {
          const isChosen = value.includes(id);
          // The limit disables only boxes that aren't ticked. With a maximum of 2 and two chosen,
          // the others are locked, yet either of the two can still be taken off.
          return (
            <li key={id} className="tw:border-line tw:px-3 tw:py-2.5 tw:not-first:border-t">
              <div className="tw:flex tw:items-center tw:justify-between tw:gap-3">
                <TwCheckbox
                  label={label}
                  checked={isChosen}
                  disabled={disabled || (!isChosen && value.length >= maxSelected)}
                  onChange={() => toggle(id, isChosen)}
                />
                {platform && <PlatformBadge platform={platform} />}
              </div>
              {isChosen && isUnable && (
                <p className="tw:mt-1 tw:mb-0 tw:ml-7 tw:text-xs tw:text-danger">
                  {t("accountCantTakeKind", { account: label })}
                </p>
              )}
            </li>
          );
        })}
      </ul>
    </div>
  );
}
