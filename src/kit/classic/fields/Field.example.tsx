/*
 * Shows the classic fields together inside one Formik form. The name, seats and price fields are
 * bound through Formik's own `Field`, imported as `Bound` because the kit's has the same name, and
 * it hands them `field` and `form`. The link, the genre select and the tags stand outside the
 * form's values.
 */
import { Field as Bound, Formik } from "formik";
import { useState } from "react";
import { CurrencyField } from "./CurrencyField";
import { Field } from "./Field";
import { NumberInputWithArrows } from "./NumberInputWithArrows";
import { Select } from "./Select";
import { SimpleField } from "./SimpleField";
import { TagsField2 } from "./TagsField2";

const genres = ["Folk", "Jazz", "Rock"];

export default function FieldExample() {
  // Held here because the form has no value for it. The typed and the suggested slug both arrive
  // through `onChange`.
  const [slug, setSlug] = useState("");
  // `seats` starts as a number and is read-only, so `values.seats + 1` adds instead of joining
  // texts; the arrows still work, as only `disabled` stops them. `price` is a text, and "12" is
  // shown as "12.00".
  return (
    <Formik initialValues={{ name: "Harbour Lights", seats: 4, price: "12" }} onSubmit={() => {}}>
      {({ values, setFieldValue }) => (
        <div className="tw:grid tw:items-start tw:gap-5 tw:md:grid-cols-2">
          <Bound name="name" label="Tour name" required component={SimpleField} formclassname="tw:mb-0" />
          <Field
            label="Link"
            isAutoSlug
            suggestion={values.name}
            value={slug}
            onChange={(event) => setSlug(event.target.value)}
          >
            <Field.PrefixAddon>/tours/</Field.PrefixAddon>
            <Field.SuffixButton>Copy</Field.SuffixButton>
          </Field>
          <Bound
            name="seats"
            label="Seats"
            component={NumberInputWithArrows}
            readOnly
            onIncrease={() => setFieldValue("seats", values.seats + 1)}
            onDecrease={() => setFieldValue("seats", values.seats - 1)}
          />
          <Bound
            name="price"
            label="Ticket price"
            component={CurrencyField}
            onBlurNormalizer={(text: string) => Number(text).toFixed(2)}
          >
            <Field.PrefixAddon>£</Field.PrefixAddon>
          </Bound>
          <Select
            label="Main genre"
            options={genres.map((genre) => ({ value: genre, label: genre }))}
            tooltipText="Guests search by it."
            details="It also decides which lists show the tour."
          />
          <TagsField2 label="Genres" tags={genres} value={["Jazz"]} />
        </div>
      )}
    </Formik>
  );
}
