/*
 * Draws the inside of one toast: an icon and border by its kind, the message, and buttons for its
 * action and for closing. It keeps no state of its own. Both buttons end in `closeToast` with the
 * toast's id, which takes the toast out of the shared list, and its disappearance follows from
 * that.
 */
import { CircleCheck, CircleX, Info, TriangleAlert, X } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { closeToast, type Toast } from "./toast";

/**
 * Warning and info share their colours and differ in the icon alone.
 */
const LOOKS = {
  success: { Drawing: CircleCheck, icon: "tw:text-positive", border: "tw:border-positive-line" },
  error: { Drawing: CircleX, icon: "tw:text-danger", border: "tw:border-danger-line" },
  warning: { Drawing: TriangleAlert, icon: "tw:text-caution", border: "tw:border-caution-line" },
  info: { Drawing: Info, icon: "tw:text-caution", border: "tw:border-caution-line" },
};

export function ToastMessage({ toast }: { toast: Toast }) {
  const { t } = useTranslation();
  // A kind that has no entry at run time is drawn as a success rather than failing on the
  // destructuring.
  const { Drawing, icon, border } = LOOKS[toast.kind] ?? LOOKS.success;
  const { action } = toast;
  return (
    <div
      className={cn(
        "custom-toast-body tw:flex tw:items-center tw:gap-2.5 tw:rounded-card tw:border tw:bg-surface tw:py-2 tw:pr-2 tw:pl-3.5 tw:text-base tw:text-ink tw:shadow-floating",
        border,
      )}
    >
      <Drawing aria-hidden size={20} className={cn("tw:shrink-0", icon)} />
      <div className="tw:flex tw:min-w-0 tw:flex-1 tw:flex-wrap tw:items-center tw:gap-x-2.5">
        {/* Words that come again come anew, so that they are seen and read out as the answer to another press. */}
        <div
          key={toast.repeats}
          className="tw:min-w-0 tw:flex-[1_1_8rem] tw:py-1 tw:pr-1.5 tw:wrap-anywhere tw:transition-[opacity,translate] tw:duration-200 tw:ease-calm tw:starting:translate-y-2 tw:starting:opacity-0"
        >
          {toast.message}
        </div>
        {action && (
          <Button
            variant="transparent"
            size="sm"
            className="tw:ml-auto tw:text-accent tw:hover:text-accent-strong"
            onClick={() => {
              // The action runs first, so if it throws, the toast stays and can be pressed again.
              // A promise it returns isn't waited for.
              action.onClick();
              closeToast(toast.id);
            }}
          >
            {action.label}
          </Button>
        )}
      </div>
      {toast.closeButton && (
        <Button
          variant="transparent"
          size="icon"
          className="tw:size-7"
          aria-label={t("closeMessage")}
          onClick={() => closeToast(toast.id)}
          startIcon={<X size={16} />}
        />
      )}
    </div>
  );
}
