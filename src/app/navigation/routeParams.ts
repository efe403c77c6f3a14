import type { ComponentType } from 'react';
import type { ModalOverrides } from '@/ui/modal/withModal';
import type { ScreenWithParams } from '@/ui/navigation/withScreenComponent';
import type { LazyScreen } from './lazyScreen';
import type { modalStacks } from './modalStacks';
import type { ROUTES } from './routes';
import type { SHEETS } from './sheets';
import type { tabScreens } from './TabNavigator';

/** A screen of the first script stands in the table itself. */
type Loaded<Entry> =
  Entry extends LazyScreen<infer Screen> ? (unknown extends Screen ? Entry : Screen) : Entry;

type ParamsOfScreen<Screen> = Screen extends ScreenWithParams<infer Params> ? Params : never;

/** A sheet reads them from its route. */
type ParamsOfSheet<Sheet> =
  Sheet extends ComponentType<infer Props>
    ? Props extends { route?: { params?: infer Params } }
      ? Params & ModalOverrides
      : never
    : never;

type Screens<Table> = { [Name in keyof Table]: ParamsOfScreen<Loaded<Table[Name]>> };
type Sheets<Table> = { [Name in keyof Table]: ParamsOfSheet<Loaded<Table[Name]>> };

type Routes = Screens<typeof ROUTES>;
type Tabs = Screens<typeof tabScreens>;
type ModalStacks = Record<keyof typeof modalStacks, Routes>;

declare module '@/ui/navigation/navTarget' {
  interface RouteParams extends Routes, Tabs {
    MainStack: object;
    // The stack of a user without an identity has the phrase's guide under this name.
    IdentityBackupGuide: Routes['IdentityBackupGuide'] & Routes['MnemonicGuide'];
  }
  interface SheetParams extends Sheets<typeof SHEETS> {}
  interface StackParams extends ModalStacks {
    ScreenLockStack: Pick<Routes, 'DoorGesture' | 'DoorPassword' | 'DoorTouchID'>;
  }
}
