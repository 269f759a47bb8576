/*
 * Links the ticked fans to their suggested customers in one write behind a single confirmation.
 * The parent owns the matches and the ticks: this bar shows while there are matches, passes them
 * to the write when pressed, reports the outcome in a toast and asks the parent to clear the
 * ticks.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { linkCustomer, readsOfLinks } from "./customer-links";

/** A fan and the customer who is suggested for them. */
interface Match {
  fanId: number;
  customerId: number;
}

interface LinkChosenProps {
  brandId: string;
  matches: Match[];
  onClear: () => void;
}

/** Accepts the suggestions of the ticked fans. */
export function LinkChosen({ brandId, matches, onClear }: LinkChosenProps) {
  const { t } = useTranslation("socialFans", { keyPrefix: "bulk" });
  const link = useWrite({
    // Fans are linked one after another, and a failed request counts as 0 rather than stopping the
    // rest. The write therefore resolves even if every request fails, and `onSuccess` has to tell
    // the cases apart.
    async write(chosen: Match[]) {
      let linked = 0;
      for (const { fanId, customerId } of chosen)
        linked += await linkCustomer(brandId, fanId, customerId).then(
          () => 1,
          () => 0,
        );
      return linked;
    },
    refreshes: readsOfLinks(brandId),
    confirm: ({ length: count }) => ({
      title: t("confirmTitle", { count }),
      message: t("confirmMessage"),
      confirmLabel: t("link"),
    }),
    onSuccess(linked, { length }) {
      // With three fans chosen and one failed, `linked` is 2 and `length` 3, so the warning names
      // 2 linked and 1 not.
      if (linked < length) showToast(t("partlyLinked", { linked, notLinked: length - linked }), "warning");
      else showToast(t("linked", { count: linked }), "success");
      // This runs after a partial result too, so fans that weren't linked must be ticked again for
      // another try.
      onClear();
    },
  });
  return (
    <>
      {matches.length > 0 && (
        <SelectionFrame
          aria-label={t("label")}
          count={t("selected", { count: matches.length })}
          clearLabel={t("clear")}
          onClear={onClear}
        >
          <Button size="sm" isLoading={link.isPending} onClick={() => link.start(matches)}>
            {t("link")}
          </Button>
        </SelectionFrame>
      )}
      {link.dialog}
    </>
  );
}
