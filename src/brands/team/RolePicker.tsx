/*
 * Shows roles as a group of radio cards, and binds that group to the `role` field of the
 * surrounding form. `RoleField` takes the value and the setter from the form and hands everything
 * else on, so the picker keeps no state and follows the form's value.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Field } from "@/kit/form/Field";
import { useFieldAria } from "@/kit/form/form-field-context";
import { TwRadio } from "@/kit/inputs/TwRadio";
import type { TeamRole } from "../team-invitations";

interface RolePickerProps {
  roles: readonly TeamRole[];
  /**
   * Compared with the value of each role. One that isn't among `roles` leaves all radios
   * unchecked, which is why the members table adds a missing current role.
   */
  value: string | undefined;
  onChange: (role: string) => void;
  label: string;
  /**
   * Shared by the radios, which makes them one group for the browser and its arrow keys.
   */
  name?: string;
  /**
   * Goes to the element around the radios; each radio builds its own from the role's value, as in
   * `role-admin`.
   */
  id?: string;
  className?: string;
}

/** All roles in view, each with what it allows. */
function RolePicker({ roles, value, onChange, label, name = "user-roles", id, className }: RolePickerProps) {
  const aria = useFieldAria({});
  return (
    <div
      role="radiogroup"
      aria-label={label}
      {...aria}
      id={id}
      className={cn("tw:grid tw:gap-2 tw:sm:grid-cols-2", className)}
    >
      {roles.map((role) => (
        <TwRadio
          key={role.value}
          id={`role-${role.value}`}
          name={name}
          value={role.value}
          checked={role.value === value}
          onChange={() => onChange(role.value)}
          className="team-member-role tw:rounded-control tw:border tw:border-line tw:px-3 tw:py-2.5 tw:hover:border-line-strong tw:has-checked:border-accent tw:has-checked:bg-accent-soft"
          label={
            <>
              <span className="role-title tw:block tw:font-medium">{role.title}</span>{" "}
              <span className="role-description tw:block tw:text-sm tw:text-ink-soft">
                {role.description} {role.detail && <span className="tw:block">{role.detail}</span>}
              </span>
            </>
          }
        />
      ))}
    </div>
  );
}

/** The picker, bound to a form's `role`. */
export function RoleField({
  id,
  hint,
  ...picker
}: Omit<RolePickerProps, "value" | "onChange"> & { hint?: string | false }) {
  // Used for the message of the required rule alone; label and hint come translated from the
  // caller.
  const { t } = useTranslation();
  return (
    <Field<string> name="role" id={id} label={picker.label} hint={hint} required={t("required")}>
      {(field) => <RolePicker {...picker} id={field.id} value={field.value} onChange={field.set} />}
    </Field>
  );
}
