import { getDeviceLocale } from '@/app/base/device';
import { convertToCrowdinLocale, type DictionaryCode, getDefaultTranslation } from '@/i18n/locales';

// Shown before the store holds the user's language, so they follow the device's.

interface Notice {
  text: string;
  button: string;
}

const ENGLISH = 'en-US';

const openElsewhere: Record<DictionaryCode, Notice> = {
  'de-DE': { text: 'Velmora ist bereits in einem anderen Tab geöffnet.', button: 'Hier verwenden' },
  'en-US': { text: 'Velmora is already open in another tab.', button: 'Use it here' },
  'es-ES': { text: 'Velmora ya está abierto en otra pestaña.', button: 'Usar aquí' },
  'fr-FR': { text: 'Velmora est déjà ouvert dans un autre onglet.', button: 'Utiliser ici' },
  'ja-JP': { text: 'Velmora は別のタブですでに開いています。', button: 'ここで使う' },
  'ko-KR': { text: 'Velmora가 이미 다른 탭에서 열려 있습니다.', button: '여기서 사용' },
  'ru-RU': { text: 'Velmora уже открыт в другой вкладке.', button: 'Использовать здесь' },
  'vi-VN': { text: 'Velmora đang mở trong một thẻ khác.', button: 'Dùng tại đây' },
  'zh-CN': { text: 'Velmora 已在另一个标签页中打开。', button: '在此处使用' },
  'zh-TW': { text: 'Velmora 已在另一個分頁中開啟。', button: '在此處使用' },
};

export const getOpenElsewhereNotice = (): Notice => openElsewhere[convertToCrowdinLocale(getDeviceLocale())];

export function getFailureNotice(): Notice {
  const texts = { ...getDefaultTranslation(ENGLISH), ...getDefaultTranslation(getDeviceLocale()) };
  return { text: texts.unexpected_error_occurred ?? '', button: texts.retry ?? '' };
}
