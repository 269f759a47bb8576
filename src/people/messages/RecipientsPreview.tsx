/*
 * Tells the sender, while composing, how many people the present choice reaches, and lets single
 * people be left out. It keeps no state: the figures, the chosen channels and the excluded keys
 * come from the parent, and each tick hands back a new list of keys. From that the parent can have
 * the people counted anew, and the new preview comes in again as a prop.
 */
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import type { Channel, RecipientPreview } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

interface RecipientsPreviewProps {
  preview: RecipientPreview | undefined;
  /**
   * While this is true an earlier preview may still be there: the headline then says that it is
   * counting, but the notes and the list of people stay.
   */
  isCounting: boolean;
  channels: readonly Channel[];
  /** The keys of those who are left out. */
  exclude: readonly string[];
  /**
   * Gets the whole new list, not the change. With crew/1 left out, ticking that person again
   * passes an empty list.
   */
  onExclude: (keys: string[]) => void;
}

/** How many people get the message, who doesn't and why, and whom to leave out. */
export function RecipientsPreview({ preview, isCounting, channels, exclude, onExclude }: RecipientsPreviewProps) {
  const { t, channelLabel } = useMessagingLabels();
  // Neither figures nor a count under way means that nothing has been asked for yet, so the sender
  // is told to pick somebody.
  if (!preview && !isCounting) return <output className="tw:text-ink-soft">{t("compose.pickSomeone")}</output>;

  type Person = RecipientPreview["people"][number];
  // The channels' names are also the person's flags, so person[channel] tells whether that channel
  // reaches them. A reason is given only where no chosen channel does: somebody with an email
  // address who opted out of texts just reads as reached by email. An opt-out goes before a block.
  function reachOf(person: Person): string {
    const reached = channels.filter((channel) => person[channel]).map(channelLabel);
    if (reached.length) return reached.join(" · ");
    if (person.smsOptedOut) return t("compose.personOptedOut");
    return t(person.smsBlocked ? "compose.personBlocked" : "compose.personNoContact");
  }
  // With a single channel the split would repeat the total, so it stays falsy.
  const split =
    preview && channels.length > 1 && t("compose.countSplit", { email: preview.emailCount, sms: preview.smsCount });

  // The panel also stays when no people are listed but some are left out, so that their number can
  // be read. Where the list is cut short, the rest is the total less those shown: 120 in all with
  // 100 listed leaves 20 more.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <output className="tw:font-medium">
        {isCounting || !preview
          ? t("compose.counting")
          : sentences(t("compose.count", { count: preview.count }), split)}
      </output>
      {preview?.overLimit && (
        <Callout iconName="warning">{t("compose.overLimit", { count: preview.maxRecipients })}</Callout>
      )}
      {preview && (
        <div className="tw:flex tw:flex-col tw:gap-1 tw:text-sm tw:text-ink-soft tw:empty:hidden">
          {preview.noContactCount > 0 && <span>{t("compose.noContact", { count: preview.noContactCount })}</span>}
          {preview.smsBlockedCount > 0 && <span>{t("compose.blocked", { count: preview.smsBlockedCount })}</span>}
          {preview.smsOptedOutCount > 0 && <span>{t("compose.optedOut", { count: preview.smsOptedOutCount })}</span>}
        </div>
      )}
      {preview && (preview.people.length > 0 || exclude.length > 0) && (
        <DisclosurePanel title={t("compose.seeWho")}>
          <ul className="tw:flex tw:max-h-60 tw:flex-col tw:gap-2 tw:overflow-y-auto">
            {preview.people.map((person) => {
              // Whoever is left out can always be ticked again. The box is locked only for
              // somebody who is still in but whom no chosen channel reaches, since leaving them
              // out would change nothing.
              const isLeftOut = exclude.includes(person.key);
              return (
                <li key={person.key} className="tw:flex tw:items-center tw:justify-between tw:gap-3">
                  <TwCheckbox
                    label={person.name || t("compose.noName")}
                    checked={!isLeftOut}
                    disabled={!isLeftOut && !channels.some((channel) => person[channel])}
                    onChange={() =>
                      onExclude(isLeftOut ? exclude.filter((key) => key !== person.key) : [...exclude, person.key])
                    }
                  />
                  <span className="tw:text-sm tw:text-ink-soft">{reachOf(person)}</span>
                </li>
              );
            })}
          </ul>
          {preview.peopleTruncated && (
            <p className="tw:mt-2 tw:text-sm">
              {t("compose.andMore", { count: preview.total - preview.people.length })}
            </p>
          )}
          {exclude.length > 0 && (
            <p className="tw:mt-2 tw:text-sm">{t("compose.leftOut", { count: exclude.length })}</p>
          )}
        </DisclosurePanel>
      )}
    </div>
  );
}
