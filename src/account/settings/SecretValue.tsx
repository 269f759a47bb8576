import { useTranslation } from "react-i18next";
import { Clipboard } from "@/kit/actions/Clipboard";
import { cn } from "@/kit/cn";

interface Props {
  value: string;
  copyLabel?: string;
  /** Shows all of it, for a value that may have to be typed elsewhere. */
  wraps?: boolean;
}

/** A key or token with its copy button. */
export function SecretValue({ value, copyLabel, wraps }: Props) {
  const { t } = useTranslation();
  return (
    <div className="tw:flex tw:min-h-9 tw:w-full tw:min-w-0 tw:items-center tw:rounded-control tw:border tw:border-line tw:bg-canvas tw:pl-3">
      <code
        className={cn(
          "tw:min-w-0 tw:grow tw:font-mono tw:text-sm tw:select-all",
          wraps ? "tw:py-2 tw:break-all" : "tw:truncate",
        )}
      >
        {value}
      </code>
      <Clipboard
        text={value}
        placement="top"
        iconSize={16}
        ariaLabel={copyLabel ?? t("copy")}
        className="tw:px-2.5 tw:py-2"
      />
    </div>
  );
}
