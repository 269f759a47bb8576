import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { issuedBefore, repeatedRows, type Holder } from "./issued-before";

interface IssuedBeforeProps<Recipient> {
  recipients: Recipient[];
  holderOf: (recipient: Recipient) => Holder;
  /** Who has the same from an earlier list or a colleague. */
  holders: readonly Holder[];
  text?: (count: number) => string;
  onRemove?: (recipients: Recipient[]) => void;
}

/**
 * Says who of those about to get something has it already, as when a list that has grown is read again, and who is on the
 * list for it twice.
 */
export function IssuedBefore<Recipient>(props: IssuedBeforeProps<Recipient>) {
  const { recipients, holderOf, holders, text, onRemove } = props;
  const { t } = useTranslation("events");
  const again = issuedBefore(recipients, holderOf, holders);
  const repeated = repeatedRows(recipients, holderOf);
  const notices: [string, Recipient[]][] = [
    [text?.(again.length) ?? t("passRender.issuedBefore", { count: again.length }), again],
    [t("passRender.repeated", { count: repeated.length }), repeated],
  ];
  return notices
    .filter(([, named]) => named.length)
    .map(([notice, named]) => (
      <Callout key={notice} iconName="warning">
        {notice}
        {onRemove && (
          <Button variant="tertiary" size="sm" onClick={() => onRemove(named)}>
            {t("guestTickets.removeFromList")}
          </Button>
        )}
      </Callout>
    ));
}
