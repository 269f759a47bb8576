import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";

interface ShowMoreButtonProps {
  of: { hasMore: boolean; isLoadingMore: boolean; showMore: () => void };
  label?: string;
}

/** Stands below a list for as long as the server has more of it. */
export function ShowMoreButton({ of: list, label }: ShowMoreButtonProps) {
  const { t } = useTranslation();
  if (!list.hasMore) return null;
  return (
    <div className="tw:flex tw:justify-center">
      <Button variant="tertiary" isLoading={list.isLoadingMore} onClick={() => list.showMore()}>
        {label ?? t("showMore")}
      </Button>
    </div>
  );
}
