/*
 * Settles which property a tab is about, and gives the tab that property together with a select to
 * change it. The choice lives in the page's search parameters and not in component state, which is
 * how it outlasts a single tab. Where there are no properties, a notice with a link to the
 * properties tab takes the place of the tab's content.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useSearchParams } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { basePath, type Property } from "./accommodation";

interface PropertyChoiceProps {
  properties: Property[];
  /** The tab's texts, which say what a property is needed for. */
  texts: "roomTypes" | "inventory" | "charges";
  /** Is given the select, for the tab's toolbar. */
  children: (property: Property, choice: ReactNode) => ReactNode;
}

/** Chooses the property that a tab is about. It stays the same on the other tabs. */
export function PropertyChoice({ properties, texts, children }: PropertyChoiceProps) {
  const { t } = useTranslation("accommodation");
  const { id: eventId } = useOpenEvent();
  const [address, setAddress] = useSearchParams();
  // An id in the address that fits no property, such as that of a deleted one, falls back to the
  // first in the list, as does a missing one. Property is therefore undefined for an empty list
  // alone.
  const property = properties.find(({ id }) => id === address.get("property")) ?? properties[0];
  if (!property)
    return (
      <EmptyState
        iconName="building"
        title={t(`${texts}.noPropertiesTitle`)}
        description={t(`${texts}.noPropertiesDescription`)}
        actions={
          <Button as={Link} variant="tertiary" to={`/${basePath(eventId)}/properties`}>
            {t("tabs.properties")}
          </Button>
        }
      />
    );

  function choose(id = "") {
    // Works on a copy, so that other search parameters stay as they are. Replacing the history
    // entry keeps the back button from stepping through earlier choices, and the page keeps its
    // scroll position.
    const next = new URLSearchParams(address);
    next.set("property", id);
    setAddress(next, { replace: true, preventScrollReset: true });
  }
  const options = properties.map(({ id, name }) => ({ value: id, label: name }));
  // Children is called as a function with a property that is sure to exist, so tabs need no check
  // of their own. They should key their content by its id if state must not pass from one property
  // to the next.
  return children(
    property,
    <FormControl label={t(`${texts}.property`)} htmlFor="property" className="tw:w-full tw:sm:w-64">
      <Select
        id="property"
        options={options}
        value={options.find(({ value }) => value === property.id)}
        onChange={(option) => choose(option?.value)}
      />
    </FormControl>,
  );
}
