/*
 * Lets the user pick a mailing list by its slug and explains what the choice means. The form's
 * current value is looked up among the lists that were read, and the hint, the options and the
 * warning follow from that lookup. If reading fails, a button tries it again.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { mailingListsQuery } from "./mailing-lists";

interface MailingListPickerProps extends FieldProps<string> {
  brandId: string;
  siteId: string;
}

/** The list that people join who send a form. */
export function MailingListPicker({ brandId, siteId, ...frame }: MailingListPickerProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.mailingList" });
  const { t: common } = useTranslation();
  const lists = useQuery(mailingListsQuery(brandId, siteId));
  const { value } = useField<string>(frame.name);
  const chosen = lists.data?.find(({ slug }) => slug === value);
  // Needs the lists to be there: while they load or after a first read has failed, a value without
  // a match says nothing yet about whose list it is.
  const isOthers = !!value && !!lists.data && !chosen;

  // The order of the checks matters. Having no lists at all wins over a value that is still set,
  // and the double opt-in hint has to come before the general one, which would fit such a list
  // too.
  function hint() {
    if (!lists.data) return undefined;
    if (!lists.data.length) return t("empty");
    if (chosen?.requiresDoubleOptin) return t("doubleOptin");
    return t(value ? "chosenHint" : "noneHint");
  }
  // A value without a match gets an option labelled with its own slug, so the stored choice stays
  // visible while the lists load or when it isn't among them.
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SelectField
        {...frame}
        hint={hint()}
        isLoading={lists.isLoading}
        options={[
          { value: "", label: t("none") },
          ...(value && !chosen ? [{ value, label: value }] : []),
          ...(lists.data ?? []).map(({ slug, name }) => ({ value: slug, label: name })),
        ]}
      />
      {isOthers && <Callout iconName="warning">{t("otherBrand")}</Callout>}
      {lists.isError && (
        <Callout iconName="warning">
          {t("loadError")}
          <Button variant="tertiary" size="xs" isLoading={lists.isFetching} onClick={() => void lists.refetch()}>
            {common("tryAgain")}
          </Button>
        </Callout>
      )}
    </div>
  );
}
