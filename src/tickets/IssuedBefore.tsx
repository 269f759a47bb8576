import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

interface Holder {
  name: string;
  email: string;
}

interface IssuedBeforeProps<Recipient> {
  recipients: Recipient[];
  holderOf: (recipient: Recipient) => Holder;
  /** Who has the same from an earlier list or a colleague. */
  holders: readonly Holder[];
  text?: (count: number) => string;
  onRemove?: (recipients: Recipient[]) => void;
}

const keyOf = ({ name, email }: Holder) => `${name.trim()} ${email.trim()}`.toLowerCase();

/** Says who of those about to get something has it already, as when a list that has grown is read again. */
export function IssuedBefore<Recipient>(props: IssuedBeforeProps<Recipient>) {
  const { recipients, holderOf, holders, text, onRemove } = props;
  const { t } = useTranslation("events");
  const known = new Set(holders.map(keyOf));
  const again = recipients.filter((recipient) => known.has(keyOf(holderOf(recipient))));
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
