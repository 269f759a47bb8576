import { createContext, useContext, useState } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { CollapsibleCard, type CollapsibleCardProps } from "@/kit/layout/CollapsibleCard";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import type { DetailsField } from "../details-values";
import { cardOf, type CardName } from "./cards";

export const EditsContext = createContext<Record<"changed" | "justSaved", DetailsField[]>>({
  changed: [],
  justSaved: [],
});

interface FormCardProps extends Partial<CollapsibleCardProps> {
  name: CardName;
  /** Nothing is set in it: a card that starts so starts folded. */
  isUnused?: boolean;
}

/** A card of the details form, which says whether its fields are edited or have just been saved. */
export function FormCard({ name, isUnused = false, ...rest }: FormCardProps) {
  const { t } = useTranslation("events");
  const { changed, justSaved } = useContext(EditsContext);
  const { title, icon, anchor, fields } = cardOf(name, useOpenEvent().isOnlineEvent);
  const [closed] = useState(isUnused);
  const holds = (names: DetailsField[]) => names.some((field) => fields.includes(field));
  const status = holds(changed) ? (
    <Badge size="small" variant="pending" text={t("details.edited")} />
  ) : (
    holds(justSaved) && <Badge size="small" variant="success" text={t("details.saved")} />
  );
  return (
    <CollapsibleCard
      id={anchor}
      title={t(title)}
      icon={icon}
      status={status}
      closed={closed}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      {...rest}
    />
  );
}
