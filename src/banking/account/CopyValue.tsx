import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Clipboard } from "@/kit/actions/Clipboard";
import { cn } from "@/kit/cn";

interface Props {
  value: string | null | undefined;
  /** What it is, for the button's name: "IBAN". */
  label: string;
  /** For numbers that are read character by character. */
  mono?: boolean;
  /** Shown in place of the value, such as an IBAN in groups. */
  children?: ReactNode;
}

export function CopyValue({ value, label, mono, children }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "common" });
  if (!value) return "—";
  const name = t("copyLabel", { label });
  return (
    <span className="tw:inline-flex tw:max-w-full tw:items-center tw:gap-1">
      <span className={cn("tw:min-w-0 tw:wrap-anywhere", mono && "tw:font-mono tw:text-sm")}>{children ?? value}</span>
      <Clipboard
        text={value}
        ariaLabel={name}
        tooltipText={name}
        copiedTooltipText={t("copied")}
        iconSize={16}
        className="tw:shrink-0 tw:p-1"
      />
    </span>
  );
}
