import type { ComponentPropsWithRef, ReactNode } from "react";

interface SidebarButtonProps extends ComponentPropsWithRef<"button"> {
  icon: ReactNode;
  label: string;
  /** In the thin sidebar only the icon shows, and the label beside it on hover. */
  collapsed?: boolean;
}

/** A button of the sidebar's foot. */
export function SidebarButton({ icon, label, collapsed = false, ...rest }: SidebarButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      data-thin-label={collapsed ? label : undefined}
      className="menu-row"
      {...rest}
    >
      {icon}
      {!collapsed && <span className="tw:truncate">{label}</span>}
    </button>
  );
}
