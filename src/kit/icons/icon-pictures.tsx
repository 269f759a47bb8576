/*
 * Maps icon names to components that each draw one SVG. The given props are spread after the
 * picture's own width, height and colours, so a caller's values win. Children, such as a title,
 * are taken out of the props and drawn first: left in the spread, they would be replaced by the
 * shapes written between the tags. The small logo reuses the strokes of the wings and joins two
 * into one path, which works because the second begins with its own move command. The satisfies
 * check at the end tests each entry as an SVG component and still keeps the exact names as keys.
 */
import type { ComponentType, SVGProps } from "react";
import { wings } from "./wings";

/** Pictures with a shape and a natural size of their own. */
export const pictures = {
  "avatar-placeholder": ({ children, ...props }) => (
    <svg width={56} height={56} viewBox="0 0 56 56" fill="none" {...props}>
      {children}
      <circle cx={28} cy={28} r={27.5} className="tw:fill-sunken tw:stroke-line" />
      <circle cx={28} cy={22} r={8} className="tw:fill-line-strong" />
      <path d="M12 45a16 12.5 0 0 1 32 0 23 23 0 0 1-32 0Z" className="tw:fill-line-strong" />
    </svg>
  ),
  "empty-data": ({ children, ...props }) => (
    <svg width={102} height={88} viewBox="0 0 102 88" fill="none" strokeLinejoin="round" {...props}>
      {children}
      <ellipse cx={51} cy={60} rx={50} ry={26} className="tw:fill-accent-soft" opacity={0.6} />
      <ellipse cx={51} cy={60} rx={36} ry={18} className="tw:fill-accent-soft" />
      <g className="tw:fill-surface tw:stroke-accent" strokeWidth={1.75}>
        <path d="M25 41 51 50v27L25 67Z" />
        <path d="M77 41 51 50v27l26-10Z" />
        <path d="m25 41 26-9 26 9-26 9Z" className="tw:fill-accent-soft" />
        <path d="m25 41-8 9 26 9 8-9Z" />
        <path d="m77 41 8 9-26 9-8-9Z" />
      </g>
      <g className="tw:fill-chart-2">
        <path d="m50 8 1.8 4.7L56.5 14.5l-4.7 1.8L50 21l-1.8-4.7-4.7-1.8 4.7-1.8Z" />
        <path d="m69 19 1.1 2.9L73 23l-2.9 1.1L69 27l-1.1-2.9L65 23l2.9-1.1Z" opacity={0.7} />
        <path d="m32 20 1 2.5 2.5 1-2.5 1-1 2.5-1-2.5-2.5-1 2.5-1Z" opacity={0.7} />
      </g>
    </svg>
  ),
  "gdrive-ico": ({ children, ...props }) => (
    <svg width={19} height={16} viewBox="0 0 19 16" {...props}>
      {children}
      <path d="M6.6 0 0 11.2 2.9 16 9.4 4.8Z" fill="#1b9a5d" />
      <path d="M6.6 0h5.8L19 11.2h-5.9Z" fill="#f2b90f" />
      <path d="M2.9 16h13.3l2.8-4.8H5.7Z" fill="#3b74e0" />
    </svg>
  ),
  "rewards-divider": ({ children, ...props }) => (
    <svg width={112} height={16} viewBox="0 0 112 16" fill="none" color="var(--tw-color-line-strong)" {...props}>
      {children}
      <path d="M0 8h48M112 8H64" stroke="currentColor" strokeDasharray="4 4" />
      <circle cx={56} cy={8} r={7} stroke="currentColor" className="tw:fill-canvas" />
    </svg>
  ),
  "rewards-divider-mobile": ({ children, ...props }) => (
    <svg width={8} height={55} viewBox="0 0 8 55" fill="none" color="var(--tw-color-line-strong)" {...props}>
      {children}
      <path d="M4 0v23M4 55V32" stroke="currentColor" strokeDasharray="4 4" />
      <circle cx={4} cy={27.5} r={3.5} stroke="currentColor" className="tw:fill-canvas" />
    </svg>
  ),
  "small-logo": ({ children, ...props }) => (
    <svg
      width={52}
      height={35}
      viewBox="50 0 1355 820"
      fill="none"
      stroke="currentColor"
      strokeWidth={80}
      strokeLinecap="round"
      {...props}
    >
      {children}
      {wings.map(({ corner, lead, trail }) => (
        <path key={corner} d={lead + trail} />
      ))}
    </svg>
  ),
  "stripe-badge": ({ children, ...props }) => (
    <svg width={23} height={16} viewBox="0 0 23 16" {...props}>
      {children}
      <rect x={0.5} y={0.5} width={22} height={15} rx={3} fill="#635bff" stroke="#4a43d6" />
      <text x={11.5} y={10.3} fill="#fff" fontSize={6.5} fontWeight={700} textAnchor="middle">
        stripe
      </text>
    </svg>
  ),
  // Takes the text colour unless the caller passes a fill. If width and height are both set to 20,
  // the drawing keeps its shape: it is scaled by 20/13 to about 20 by 17 and centred, with some
  // 1.5 pixels left free above and below. The viewBox must therefore stay 13 by 11 whatever size
  // is asked for, as the path's numbers are written for it.
  triangle: ({ children, ...props }) => (
    <svg width={13} height={11} viewBox="0 0 13 11" fill="currentColor" {...props}>
      {children}
      <path d="M5.2.8a1.5 1.5 0 0 1 2.6 0l5 8A1.5 1.5 0 0 1 11.5 11h-10A1.5 1.5 0 0 1 .2 8.8Z" />
    </svg>
  ),
} satisfies Record<string, ComponentType<SVGProps<SVGSVGElement>>>;
