/*
 * Shows the recorded needs as badges, followed by the holder's own note and the note on their
 * party. With none of the three it draws nothing, unless `prominent` asks for a sentence saying
 * so.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import type { DeskPassCard } from "../transport/desk-transport";

/** What the holder of a pass can't eat. */
export function DeskDietaryNeeds({ card, prominent }: { card: Pick<DeskPassCard, "dietary">; prominent?: boolean }) {
  const { t } = useTranslation("eventDesk");
  const { needs, note, partyNote } = card.dietary;
  // Without `prominent` this returns undefined or false, which React draws as nothing.
  if (!needs.length && !note && !partyNote)
    return prominent && <p className="tw:text-ink-soft">{t("card.noDietary")}</p>;
  // A need that has no text of its own gets the wording for "other", so an unknown code is never
  // shown raw.
  return (
    <div className="tw:flex tw:flex-col tw:gap-1.5" data-testid="desk-dietary">
      <div className="tw:flex tw:flex-wrap tw:gap-1.5 tw:empty:hidden">
        {needs.map((need) => (
          <Badge
            key={need}
            variant="pending"
            size={prominent ? "medium" : "small"}
            text={t(`needs.${need}`, { defaultValue: t("needs.other") })}
          />
        ))}
      </div>
      {note && <p className="tw:wrap-anywhere">{t("card.dietaryNote", { note })}</p>}
      {partyNote && <p className="tw:wrap-anywhere">{t("card.partyNote", { note: partyNote })}</p>}
    </div>
  );
}
