import { useTranslation } from "react-i18next";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";

/** The id by which an address opens one thing, such as `comment_id`. */
export const readPositiveIdParam = (query: URLSearchParams, name: string): number | null =>
  toPositiveSafeInteger(query.get(name));

export const readTextParam = (query: URLSearchParams, name: string): string | null => query.get(name)?.trim() || null;

/** Stands in for what the address names and nobody can show. */
export function FocusedItemUnavailable({ onBack }: { onBack: () => void }) {
  const { t } = useTranslation("socialWork", { keyPrefix: "focus" });
  return (
    <EmptyState
      title={t("unavailableTitle")}
      description={t("unavailableDescription")}
      actions={
        <Button variant="tertiary" onClick={onBack}>
          {t("back")}
        </Button>
      }
    />
  );
}
