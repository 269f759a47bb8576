// The whole kit by name. It brings every component with it, so screens import the modules that they use instead.
import { Form, Formik, useFormikContext } from "formik";
import { AddressAutocompleteInput } from "./AddressAutocompleteInput";
import { AutoSlugField } from "./AutoSlugField";
import { AutoSlugFieldLabel } from "./AutoSlugFieldLabel";
import { Badge } from "./Badge";
import { BaseModal } from "./BaseModal";
import { Button } from "./Button";
import { Callout } from "./Callout";
import { Card } from "./Card";
import { BarChart } from "./charts/BarChart";
import { BarGraph } from "./charts/BarGraph";
import { ChartTooltip } from "./charts/ChartTooltip";
import { DonutPieChart } from "./charts/DonutPieChart";
import { CircularProgress } from "./CircularProgress";
import { Clipboard } from "./Clipboard";
import { ClipboardText } from "./ClipboardText";
import { CollapsibleCard } from "./CollapsibleCard";
import { ConfirmDialog } from "./ConfirmDialog";
import { CustomContextMenu } from "./CustomContextMenu";
import { DashboardPanel } from "./DashboardPanel";
import { DashboardSectionShell } from "./DashboardSectionShell";
import { DatePicker } from "./DatePicker";
import { DisclosurePanel } from "./DisclosurePanel";
import { DownloadQR } from "./DownloadQR";
import { EmptyState } from "./EmptyState";
import { FileUploader } from "./FileUploader";
import { FormControl } from "./FormControl";
import { FormControlLabel } from "./FormControlLabel";
import { FormField } from "./FormField";
import { FormSection } from "./FormSection";
import { EqualHeightGrid } from "./grid/EqualHeightGrid";
import { Hint } from "./Hint";
import { Icon } from "./Icon";
import { InlineAvatar } from "./InlineAvatar";
import { Input } from "./Input";
import { LoadingBar } from "./LoadingBar";
import { OverlayTrigger } from "./OverlayTrigger";
import { PortalTooltip } from "./PortalTooltip";
import { ProgressBar } from "./ProgressBar";
import { QuickEventLink } from "./QuickEventLink";
import { RichTextEditor } from "./RichTextEditor";
import { SectionBadge } from "./SectionBadge";
import { SectionHeader } from "./SectionHeader";
import { SectionTitle } from "./SectionTitle";
import { SectionWrapper } from "./SectionWrapper";
import { SegmentedSwitch } from "./SegmentedSwitch";
import { Select } from "./Select";
import { SelectableTile } from "./SelectableTile";
import { Stack } from "./Stack";
import { StaffOnlyBadge } from "./StaffOnlyBadge";
import { StageBadge } from "./StageBadge";
import { STAT_CARD_BG, StatCard } from "./StatCard";
import { StatCardsAutoBg } from "./StatCardsAutoBg";
import { StatusDot } from "./StatusDot";
import { StatusPill } from "./StatusPill";
import { SurfaceCard } from "./SurfaceCard";
import { DataTable } from "./table/DataTable";
import { Pagination } from "./table/Pagination";
import { TabsGroup } from "./TabsGroup";
import { TagsInput } from "./TagsInput";
import { Textarea } from "./Textarea";
import { Timeline, TimelineItem } from "./Timeline";
import { TimePicker } from "./TimePicker";
import { showToast } from "./toast";
import { Toggle } from "./Toggle";
import { Tooltip } from "./Tooltip";
import { TruncatedText } from "./TruncatedText";
import { TwCheckbox } from "./TwCheckbox";
import { TwRadio } from "./TwRadio";
import { TwRadioGroupField } from "./TwRadioGroupField";
import { useAnimatedValue } from "./useAnimatedValue";
import { useAsyncSearch } from "./useAsyncSearch";
import { useConfirm } from "./useConfirm";
import { useDebouncedValue } from "./useDebouncedValue";
import { useElementWidth, useWidthBelow } from "./useElementWidth";
import { useModalManager } from "./useModalManager";
import { usePageSearch } from "./usePageSearch";

/**
 * Components from subfolders, such as `BarChart` and `DataTable`, stand on the same level as the
 * rest, so a name must be unique across all folders. Each key is the name of its import, so
 * renaming an import renames what callers read, and a new component needs both an import and an
 * entry here. `STAT_CARD_BG` and `showToast` are no components and can't be used as tags. The
 * names are sorted with capitals before small letters, which puts `STAT_CARD_BG` ahead of
 * `SectionBadge` and `showToast` last.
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
 * Kept apart from the components because these follow React's rules for hooks: they are called at
 * the top level of a component or of another hook, in the same order on every render. Taking one
 * out, as in `const { useConfirm } = Hooks`, gives the same function as importing it directly.
 * `useElementWidth` and `useWidthBelow` come from one module, so moving that module affects both
 * entries.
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
 * Formik's own exports, passed on unchanged. `Form` and `useFormikContext` find their form through
 * React context, so they work only below a `Formik` from the same copy of the library; taking all
 * three from here ensures that. `useFormikContext` stands here and not among the hooks above, so
 * code that looks for it there gets undefined.
 */
export const Lib = { Formik, Form, useFormikContext };
