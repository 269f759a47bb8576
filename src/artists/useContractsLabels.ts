import { useTranslation } from "react-i18next";
import { failureMessage, failureText } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";

type Text = string | null | undefined;

/** The texts that contracts, orders and payments share, also on the pages that the other party opens. */
export function useContractsLabels() {
  const { t } = useTranslation("eventContracts");
  const format = useFormat();
  /** For `useWrite`. A 502 says that the email didn't go out, and a 409 is always a conflict. */
  const failure = {
    400: t("errors.invalid"),
    403: t("errors.forbidden"),
    404: t("errors.not_found"),
    409: t("errors.conflict"),
    502: t("errors.send_failed"),
    version_conflict: t("errors.conflict"),
    otherwise: t("errors.failed"),
  };
  return {
    t,
    locale: format.locale,
    money: format.money,
    /** The same day everywhere; a text that is no day stays as it is. */
    date: (day: Text) => (day ? format.venueDay(day.slice(0, 10), { fallback: day }) : t("common.noDate")),
    /** On the viewer's clock. */
    when: (moment: Text) => format.moment(moment, { fallback: moment ?? "" }),
    kindLabel: (kind: string) => t(`kinds.${kind}`, { defaultValue: kind }),
    /** A detail that a contract's text asks for, such as "show_date". */
    placeholder: (name: string) => t(`placeholders.${name}`, { defaultValue: name.replaceAll("_", " ") }),
    failure,
    errorText: (error: unknown) => failureText(error, failure) ?? failureMessage(error, failure.otherwise),
  };
}
