/*
 * Lets someone search the brand's customers and link the given fan to the one they press. The
 * typed text drives the search query, `results` turns the query's state into a note, a spinner or
 * a list, and `choose` sends the link and closes the dialog once it succeeds. The parent mounts it
 * only while a fan is chosen, so each opening starts with an empty search.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Spinner } from "@/kit/status/Spinner";
import { useBrandCustomerSearchQuery } from "@/orders/brand-customers.service";
import { useLinkCustomer } from "./customer-links";

interface LinkCustomerDialogProps {
  brandId: string;
  fan: { id: number; username?: string | null; name?: string | null };
  onClose: () => void;
}

const MIN_SEARCH = 2;

/** Finds the customer that a fan is. */
export function LinkCustomerDialog({ brandId, fan, onClose }: LinkCustomerDialogProps) {
  const { t } = useTranslation("socialFans", { keyPrefix: "linkModal" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const [typed, setTyped] = useState("");
  // `typed` is what the input shows, while `searchTerm` is the term the search hook reports; the
  // results below are judged by the latter.
  const { data: hits, isError, searchTerm } = useBrandCustomerSearchQuery(brandId, typed);
  const link = useLinkCustomer(brandId);
  // The dialog closes only when the link succeeds. The empty second handler absorbs the rejection,
  // which would otherwise go unhandled; the wording for a failure is given in `useLinkCustomer`.
  // Ids of hits are strings and the link wants a number.
  const choose = (id: string) =>
    link({ fanId: fan.id, customerId: Number(id) }).then(onClose, () => {
      // The dialog stays for another try.
    });
  const note = (text: string) => <p className="tw:py-4 tw:text-center tw:text-sm tw:text-ink-soft">{text}</p>;

  // The order of the checks matters. A term below the minimum shows nothing, whatever the query
  // holds; then an error wins over hits, missing hits mean the search is still running, and an
  // empty list means nobody was found. So "a" gives an empty area and "an" goes on to the later
  // checks.
  function results() {
    if (searchTerm.length < MIN_SEARCH) return null;
    if (isError) return note(t("searchFailed"));
    if (!hits) return <Spinner className="tw:mx-auto tw:my-4" />;
    if (!hits.length) return note(t("noResults"));
    return (
      <ul className="tw:divide-y tw:divide-line">
        {hits.map(({ id, name, email, orderCount }) => (
          <li key={id}>
            <button
              type="button"
              data-confirms
              disabled={link.isPending}
              onClick={() => void choose(id)}
              className="tw:flex tw:w-full tw:flex-col tw:gap-0.5 tw:px-2 tw:py-2.5 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover tw:disabled:opacity-60"
            >
              <span className="tw:font-medium tw:wrap-anywhere">{name.trim() || email || t("unnamedCustomer")}</span>
              <span className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
                {email}
                {orderCount > 0 && ` · ${t("orders", { count: orderCount, formatted: format.number(orderCount) })}`}
              </span>
            </button>
          </li>
        ))}
      </ul>
    );
  }

  return (
    <BaseModal
      isOpen
      size="md"
      title={t("title", { fan: fan.username ? `@${fan.username}` : fan.name })}
      onClose={onClose}
      actions={
        <Button variant="tertiary" disabled={link.isPending} onClick={onClose}>
          {common("cancel")}
        </Button>
      }
    >
      <div className="tw:flex tw:min-h-64 tw:flex-col tw:gap-3">
        <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
        <SearchInput data-autofocus value={typed} onChange={setTyped} placeholder={t("searchPlaceholder")} />
        {results()}
      </div>
    </BaseModal>
  );
}
