import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Icon } from "../icons/Icon";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { useCopyData } from "./useCopyData";

interface CopyTableButtonProps {
  getText: () => string | Promise<string>;
  /** The number of rows that are copied, where they aren't all that the list has. */
  partCount?: number;
  disabled?: boolean;
}

/** Copies a table; the text is built only when it is asked for. */
export function CopyTableButton({ getText, partCount, disabled }: CopyTableButtonProps) {
  const { t } = useTranslation();
  const copy = useCopyData();
  return (
    <OverlayTrigger tooltip={disabled ? undefined : t("copyTable")} placement="top" offsetValue={6}>
      <Button
        variant="ghost"
        size="icon-compact"
        aria-label={t("copyTable")}
        disabled={disabled}
        className="tw:text-ink-soft"
        onClick={() => void copy(getText(), partCount)}
        startIcon={<Icon name="copy" size={14} />}
      />
    </OverlayTrigger>
  );
}
