// The whole kit by name. It brings every component with it, so screens import the modules that they use instead.
import { Form, Formik, useFormikContext } from "formik";
import { AddressAutocompleteInput } from "../inputs/AddressAutocompleteInput";
import { AutoSlugField } from "../form/AutoSlugField";
import { AutoSlugFieldLabel } from "../form/AutoSlugFieldLabel";
import { Badge } from "../badges/Badge";
import { BaseModal } from "../dialogs/BaseModal";
import { Button } from "../actions/Button";
import { Callout } from "../status/Callout";
import { Card } from "../layout/Card";
import { BarChart } from "../charts/BarChart";
import { BarGraph } from "../charts/BarGraph";
import { ChartTooltip } from "../charts/ChartTooltip";
import { DonutPieChart } from "../charts/DonutPieChart";
import { CircularProgress } from "../status/CircularProgress";
import { Clipboard } from "../actions/Clipboard";
import { ClipboardText } from "../actions/ClipboardText";
import { CollapsibleCard } from "../layout/CollapsibleCard";
import { ConfirmDialog } from "../dialogs/ConfirmDialog";
import { CustomContextMenu } from "../actions/CustomContextMenu";
import { DashboardPanel } from "./DashboardPanel";
import { DashboardSectionShell } from "../layout/DashboardSectionShell";
import { DatePicker } from "../date-picker/DatePicker";
import { DisclosurePanel } from "../layout/DisclosurePanel";
import { DownloadQR } from "../actions/DownloadQR";
import { EmptyState } from "../status/EmptyState";
import { FileUploader } from "../files/FileUploader";
import { FormControl } from "../form/FormControl";
import { FormControlLabel } from "../form/FormControlLabel";
import { FormField } from "../form/FormField";
import { FormSection } from "../form/FormSection";
import { EqualHeightGrid } from "./EqualHeightGrid";
import { Hint } from "../popups/Hint";
import { Icon } from "../icons/Icon";
import { InlineAvatar } from "../display/InlineAvatar";
import { Input } from "../inputs/Input";
import { LoadingBar } from "../status/LoadingBar";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { PortalTooltip } from "../popups/PortalTooltip";
import { ProgressBar } from "../status/ProgressBar";
import { QuickEventLink } from "../actions/QuickEventLink";
import { RichTextEditor } from "../rich-text/RichTextEditor";
import { SectionBadge } from "./SectionBadge";
import { SectionHeader } from "../layout/SectionHeader";
import { SectionTitle } from "../layout/SectionTitle";
import { SectionWrapper } from "./SectionWrapper";
import { SegmentedSwitch } from "../inputs/SegmentedSwitch";
import { Select } from "../select/Select";
import { SelectableTile } from "../inputs/SelectableTile";
import { Stack } from "../layout/Stack";
import { StaffOnlyBadge } from "../badges/StaffOnlyBadge";
import { StageBadge } from "../badges/StageBadge";
import { STAT_CARD_BG, StatCard } from "../display/StatCard";
import { StatCardsAutoBg } from "./StatCardsAutoBg";
import { StatusDot } from "../badges/StatusDot";
import { StatusPill } from "../badges/StatusPill";
import { SurfaceCard } from "../layout/SurfaceCard";
import { DataTable } from "../table/DataTable";
import { Pagination } from "../table/Pagination";
import { TabsGroup } from "../tabs/TabsGroup";
import { TagsInput } from "../inputs/TagsInput";
import { Textarea } from "../inputs/Textarea";
import { Timeline, TimelineItem } from "../display/Timeline";
import { TimePicker } from "../date-picker/TimePicker";
import { showToast } from "../popups/toast";
import { Toggle } from "../inputs/Toggle";
import { Tooltip } from "../popups/Tooltip";
import { TruncatedText } from "./TruncatedText";
import { TwCheckbox } from "../inputs/TwCheckbox";
import { TwRadio } from "../inputs/TwRadio";
import { TwRadioGroupField } from "../form/TwRadioGroupField";
import { useAnimatedValue } from "../display/useAnimatedValue";
import { useAsyncSearch } from "../select/useAsyncSearch";
import { useConfirm } from "../dialogs/useConfirm";
import { useDebouncedValue } from "../browser/useDebouncedValue";
import { useElementWidth, useWidthBelow } from "../browser/useElementWidth";
import { useModalManager } from "./useModalManager";
import { usePageSearch } from "../table/usePageSearch";

/**
 * The visual part of the kit under one object, so a screen can write `<UI.Button>` after a single
 * import. The keys are shorthand, so the name of an import is also its public name here: renaming
 * one above changes what callers must write. A new component needs both an import and an entry in
 * this list. Entries are sorted by character code, capitals before small letters, which puts
 * `STAT_CARD_BG` before `SectionBadge` and `showToast` last. Those two are not rendered as tags
 * like the rest: one comes along with `StatCard`, the other is called as a function.
 */
export const UI = {
  AddressAutocompleteInput,
  AutoSlugField,
  AutoSlugFieldLabel,
  Badge,
  BarChart,
  BarGraph,
  BaseModal,
  Button,
  Callout,
  Card,
  ChartTooltip,
  CircularProgress,
  Clipboard,
  ClipboardText,
  CollapsibleCard,
  ConfirmDialog,
  CustomContextMenu,
  DashboardPanel,
  DashboardSectionShell,
  DataTable,
  DatePicker,
  DisclosurePanel,
  DonutPieChart,
  DownloadQR,
  EmptyState,
  EqualHeightGrid,
  FileUploader,
  FormControl,
  FormControlLabel,
  FormField,
  FormSection,
  Hint,
  Icon,
  InlineAvatar,
  Input,
  LoadingBar,
  OverlayTrigger,
  Pagination,
  PortalTooltip,
  ProgressBar,
  QuickEventLink,
  RichTextEditor,
  STAT_CARD_BG,
  SectionBadge,
  SectionHeader,
  SectionTitle,
  SectionWrapper,
  SegmentedSwitch,
  Select,
  SelectableTile,
  Stack,
  StaffOnlyBadge,
  StageBadge,
  StatCard,
  StatCardsAutoBg,
  StatusDot,
  StatusPill,
  SurfaceCard,
  TabsGroup,
  TagsInput,
  Textarea,
  TimePicker,
  Timeline,
  TimelineItem,
  Toggle,
  Tooltip,
  TruncatedText,
  TwCheckbox,
  TwRadio,
  TwRadioGroupField,
  showToast,
};

/**
 * The kit's hooks, kept apart from `UI` because they are called rather than rendered. React's
 * rules hold through the object too: call `Hooks.useConfirm()` at the top level of a component or
 * of another hook, never inside a condition or a loop, since React matches hook state by call
 * order. `useElementWidth` and `useWidthBelow` come from the same module; the others have one
 * each. Formik's own hook is in `Lib` instead.
 */
export const Hooks = {
  useAnimatedValue,
  useAsyncSearch,
  useConfirm,
  useDebouncedValue,
  useElementWidth,
  useModalManager,
  usePageSearch,
  useWidthBelow,
};

/**
 * Formik's parts, passed on as they are. `Form` and `useFormikContext` read the React context that
 * `Formik` provides, so they work only beneath it, and only if all three come from the same copy
 * of the library. Taking them from here guarantees that: a screen bundled with a second copy of
 * Formik would have a different context object, and its `useFormikContext` would not find the form
 * that this `Formik` set up.
 */
export const Lib = { Formik, Form, useFormikContext };
