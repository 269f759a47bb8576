import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { linkCustomer, readsOfLinks } from "../customer-links";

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
      if (linked < length) showToast(t("partlyLinked", { linked, notLinked: length - linked }), "warning");
      else showToast(t("linked", { count: linked }), "success");
      onClear();
    },
  });
  return (
    <>
      {matches.length > 0 && (
        <section
          aria-label={t("label")}
          className="tw:sticky tw:bottom-4 tw:z-10 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:px-4 tw:py-3 tw:shadow-lg"
        >
          <output className="tw:font-medium">{t("selected", { count: matches.length })}</output>
          <Button variant="ghost" size="sm" onClick={onClear}>
            {t("clear")}
          </Button>
          <Button
            size="sm"
            className="tw:md:mr-10 tw:md:ml-auto"
            isLoading={link.isPending}
            onClick={() => link.start(matches)}
          >
            {t("link")}
          </Button>
        </section>
      )}
      {link.dialog}
    </>
  );
}
