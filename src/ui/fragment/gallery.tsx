import { useRef, useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Toast } from '@/ui/toast/Toast';
import { RemoteFragments, type RemoteFragmentsHandle } from './RemoteFragments';

// A page as the fragments host would serve it.
const PAGE = `<!doctype html><html><head><title>Fragment</title></head><body style="font:15px sans-serif">
<p id="data"></p><button onclick="tell('AUTO','click')">onPress</button>
<button onclick="tell('DIRECTLY','onGreet')">onGreet</button>
<script>
function show(data) { document.getElementById('data').textContent = 'Data: ' + JSON.stringify(data); }
function tell(invokeBy, type) {
  window.ReactNativeWebView.postMessage(JSON.stringify({ type: type, invokeBy: invokeBy, context: 'Hello' }));
}
show(window.velmoraFragments);
addEventListener('message', function (event) {
  if (typeof event.data === 'string') show(JSON.parse(event.data).data);
});
</script></body></html>`;

function Fragment() {
  const [count, setCount] = useState(1);
  const fragment = useRef<RemoteFragmentsHandle>(null);
  const [data, setData] = useState({ count: 1, name: '</script><b>NFT</b>' });
  return (
    <View style={{ height: 150 }}>
      <RemoteFragments
        ref={fragment}
        uri={`data:text/html,${encodeURIComponent(PAGE)}`}
        data={data}
        onPress={(context) => Toast.info(`onPress: ${context}`)}
        onGreet={(context: unknown) => Toast.info(`onGreet: ${context}`)}
      />
      <Button
        size="small"
        title="New data"
        onPress={() => {
          setCount(count + 1);
          setData({ ...data, count: count + 1 });
        }}
      />
    </View>
  );
}

export const fragmentGallery: GallerySection = {
  title: 'Fragment pages',
  items: { RemoteFragments: () => <Fragment /> },
};
