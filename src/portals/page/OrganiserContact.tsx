import { useTranslation } from "react-i18next";
import type { Organiser } from "../OrganiserMark";

/** Whom to ask, at the foot of a page or of a closed link's notice. */
export function OrganiserContact({ organiser }: { organiser: Organiser | null }) {
  const { t } = useTranslation();
  if (!organiser?.name) return null;
  return (
    <span className="tw:mt-4 tw:block tw:text-sm tw:text-ink-soft tw:wrap-anywhere">
      {t("linkPages.questions", { organiser: organiser.name })}
    </span>
  );
}
