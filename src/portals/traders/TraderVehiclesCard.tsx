import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { comma } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { TraderCardProps, TraderVehicle } from "./trader-link";
import { useLoadInTimes } from "./useLoadInTimes";
import { useTraderPortalActions } from "./useTraderPortalActions";

/** What they drive onto the site, so that the gate expects it. */
export function TraderVehiclesCard({ token, page, vehicles }: TraderCardProps & { vehicles: TraderVehicle[] }) {
  const { t } = useTraderLabels();
  const { bookVehicle, cancelVehicle } = useTraderPortalActions(token);
  const { options } = useLoadInTimes(page);
  const { readOnly, loadInSlotId } = page;
  return (
    <CollapsibleCard
      closed={vehicles.length > 0}
      title={t("portal.vehicles.title")}
      status={vehicles.length > 0 && vehicles.map(({ vehicle }) => vehicle).join(comma())}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <ul className="tw:divide-y tw:divide-line tw:empty:hidden">
        {vehicles.map((booking) => (
          <li
            key={booking.id}
            className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-3 tw:gap-y-2 tw:py-3"
          >
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {[booking.vehicle, booking.plate].filter(Boolean).join(" · ")}
              <span className="tw:block tw:text-sm tw:text-ink-soft tw:empty:hidden">
                {options.find(({ value }) => value === booking.loadInSlotId)?.label}
              </span>
            </span>
            {!readOnly && (
              <Button
                size="sm"
                variant="tertiary"
                isLoading={cancelVehicle.pendingInput === booking}
                onClick={() => cancelVehicle.start(booking)}
              >
                {t("portal.vehicles.cancel")}
              </Button>
            )}
          </li>
        ))}
      </ul>
      {!readOnly && (
        <Form
          draftName="vehicle"
          clearsOnSubmit
          initialValues={{ vehicle: "", plate: "", driverPhone: "", loadInSlotId: loadInSlotId ?? "" }}
          onSubmit={(wish) => bookVehicle(wish)}
        >
          <FieldRow>
            <TextField
              name="vehicle"
              label={t("portal.vehicles.vehicle")}
              placeholder={t("portal.vehicles.placeholder")}
              required
              maxLength={200}
            />
            <TextField name="plate" label={t("portal.vehicles.plate")} maxLength={20} />
          </FieldRow>
          <FieldRow>
            <TextField name="driverPhone" type="tel" label={t("portal.vehicles.driverPhone")} />
            {options.length > 0 && (
              <SelectField name="loadInSlotId" label={t("portal.vehicles.arrives")} options={options} />
            )}
          </FieldRow>
          <SubmitButton variant="tertiary">{t("portal.vehicles.book")}</SubmitButton>
        </Form>
      )}
      {cancelVehicle.dialog}
    </CollapsibleCard>
  );
}
