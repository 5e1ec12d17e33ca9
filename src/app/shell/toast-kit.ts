import { ToastController } from '@ionic/angular/toast-controller';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline } from 'ionicons/icons';

// Loaded on demand as one file: asking for the icon by itself would bring the whole set along.
addIcons({ checkmarkCircleOutline });

export { ToastController };
