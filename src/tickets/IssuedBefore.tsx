import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { issuedBefore, type Holder } from "./issued-before";

interface IssuedBeforeProps<Recipient> {
  recipients: Recipient[];
  holderOf: (recipient: Recipient) => Holder;
  /** Who has the same from an earlier list or a colleague. */
  holders: readonly Holder[];
  text?: (count: number) => string;
  onRemove?: (recipients: Recipient[]) => void;
}

/** Says who of those about to get something has it already, as when a list that has grown is read again. */
export function IssuedBefore<Recipient>(props: IssuedBeforeProps<Recipient>) {
  const { recipients, holderOf, holders, text, onRemove } = props;
  const { t } = useTranslation("events");
  const again = issuedBefore(recipients, holderOf, holders);
  if (!again.length) return null;
  return (
    <Callout iconName="warning">
      {text?.(again.length) ?? t("passRender.issuedBefore", { count: again.length })}
      {onRemove && (
        <Button variant="tertiary" size="sm" onClick={() => onRemove(again)}>
          {t("guestTickets.removeFromList")}
        </Button>
      )}
    </Callout>
  );
}
